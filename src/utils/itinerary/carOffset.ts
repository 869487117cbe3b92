import type { Route } from '@/model/types'
import { getEventType } from './eventType'

/** Minutes between the first bike and the first car, unless the organiser sets others. */
export const USUAL_CAR_OFFSET = 30

/** Minutes that the first car starts after the first competitor, which is a bike in cross country. */
export const carOffsetOf = ({
  current_style,
  carDueOffsetMinutes = USUAL_CAR_OFFSET,
}: Pick<Route, 'current_style' | 'carDueOffsetMinutes'>): number =>
  getEventType(current_style) === 'CrossCountry' ? carDueOffsetMinutes : 0
