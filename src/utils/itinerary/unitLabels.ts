import type { Units } from '@/model/types'
import { unitShort } from '../route/distanceTexts'

/** Figures are kept in the roadbook's own unit, so a label only names it; what is no known unit is metric. */
export const distanceUnitLabel = (units?: Units): string => unitShort(units).toUpperCase()
export const speedUnitLabel = (units?: Units): string => (units === 'statute' ? 'mph' : 'km/h')
export const speedUnitLabelUpper = (units?: Units): string => speedUnitLabel(units).toUpperCase()
