import type { EventInfo, EventInfoTiming } from '@/types/itinerary'
import { addMinutesToClockTime } from './clockTexts'
import { isUntouchedStartSequence } from './eventInfo'
import { calculateEventInfoTiming, minutesAfter } from './startSequence'

/** Organisers name their classes as they like: "Cars", "Autos T1", "Motos". */
const CARS = /\b(cars?|autos?|coches?|carros?|voitures?)\b/i
const BIKES = /bike|moto/i

/** What speaks against the start of the cars. Times are "HH:MM". */
export type CarStartConflict = { cars: string; start: string } & (
  { bikes: string; last: string } | { due: string; minutes: number }
)

/**
 * Cars have to start after the bikes, and when the itinerary says that the first of them is due. Where the
 * organiser has entered no start sequence yet, nothing is known of their start.
 */
export function carStartConflict(
  eventInfo: EventInfo,
  stageStartTime: string,
  carDueOffsetMinutes: number,
): CarStartConflict | null {
  if (isUntouchedStartSequence(eventInfo, 'CrossCountry')) return null
  const { classes }: EventInfoTiming = calculateEventInfoTiming(eventInfo, stageStartTime)
  const cars = classes.find(({ className }) => CARS.test(className))
  if (!cars) return null
  const found = { cars: cars.className, start: cars.startTime }
  const minutes = minutesAfter(stageStartTime, cars.startTime)
  const bikes = classes.findLast(({ className }) => BIKES.test(className))
  if (bikes && minutesAfter(stageStartTime, bikes.endTime) > minutes)
    return { ...found, bikes: bikes.className, last: bikes.endTime }
  if (minutes === carDueOffsetMinutes) return null
  return { ...found, due: addMinutesToClockTime(stageStartTime, carDueOffsetMinutes), minutes }
}
