/*
 * Checks the three unit labels together for known, unknown and absent units.
 */
import { expect, test } from 'vitest'
import type { Units } from '@/model/types'
import { distanceUnitLabel, speedUnitLabel, speedUnitLabelUpper } from './unitLabels'

test.each([
  ['statute', ['MI', 'mph', 'MPH']],
  ['metric', ['KM', 'km/h', 'KM/H']],
  ['furlongs', ['KM', 'km/h', 'KM/H']],
  [undefined, ['KM', 'km/h', 'KM/H']],
])('figures in the unit "%s" are labelled %j', (stored, labels) => {
  // The cast lets in a stored value outside the type, which has to be labelled as metric, like
  // undefined.
  const units = stored as Units | undefined
  expect([distanceUnitLabel(units), speedUnitLabel(units), speedUnitLabelUpper(units)]).toEqual(labels)
})
