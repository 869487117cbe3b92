import type { EventInfoTiming } from '@/types/itinerary'
import { parseClockTime } from './clockTexts'
import { minutesAfter } from './startSequence'

/** Where the classes of a start sequence stand along its time, as shares of its length. */
export function timelineBars({ classes, firstStartTime }: EventInfoTiming) {
  const first = parseClockTime(firstStartTime)
  const starts = classes.map(({ startTime }) => first + minutesAfter(firstStartTime, startTime))
  const ends = classes.map(({ durationMinutes }, index) => starts[index]! + durationMinutes)
  const axisStart = Math.floor(Math.min(...starts) / 15) * 15
  const length = Math.max(...ends) + 5 - axisStart
  return classes.map((timing, index) => ({
    ...timing,
    left: (starts[index]! - axisStart) / length,
    width: timing.durationMinutes / length,
  }))
}
