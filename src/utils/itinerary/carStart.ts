import type { ClassTiming, EventInfo } from '@/types/itinerary'
import { addMinutesToClockTime } from './clockTexts'
import { classesAreUntouchedDefaultOf, createDefaultEventInfo } from './eventInfo'
import { calculateEventInfoTiming, minutesAfter } from './startSequence'

/** Organisers name their classes as they like: "Cars", "Autos T1", "Motos". */
const CARS = /\b(cars?|autos?|coches?|carros?|voitures?)\b/i
const BIKES = /bike|moto/i

/** What speaks against the start of the cars. Times are "HH:MM". */
export type CarStartConflict = { cars: string; start: string } & (
  { bikes: string; last: string } | { due: string; minutes: number }
)

const carsOf = (classes: readonly ClassTiming[]) => classes.find(({ className }) => CARS.test(className))

/** Minutes after the first bike at which the cars of a new roadbook start, before anybody has set it. */
function presetMinutes(): number {
  const cars = carsOf(calculateEventInfoTiming(createDefaultEventInfo(), '00:00').classes)
  return minutesAfter('00:00', cars!.startTime)
}

/**
 * Cars have to start after the bikes, and when the itinerary says that the first of them is due. The start
 * sequence of a new roadbook says nothing about that, as no organiser has touched it yet.
 */
export function carStartConflict(
  eventInfo: EventInfo,
  stageStartTime: string,
  carDueOffsetMinutes: number,
): CarStartConflict | null {
  const { classes } = calculateEventInfoTiming(eventInfo, stageStartTime)
  const cars = carsOf(classes)
  if (!cars) return null
  const found = { cars: cars.className, start: cars.startTime }
  const minutes = minutesAfter(stageStartTime, cars.startTime)
  const bikes = classes.findLast(({ className }) => BIKES.test(className))
  if (bikes && minutesAfter(stageStartTime, bikes.endTime) > minutes)
    return { ...found, bikes: bikes.className, last: bikes.endTime }
  const isPreset = minutes === presetMinutes() && classesAreUntouchedDefaultOf(eventInfo, 'CrossCountry')
  if (minutes === carDueOffsetMinutes || isPreset) return null
  return { ...found, due: addMinutesToClockTime(stageStartTime, carDueOffsetMinutes), minutes }
}
