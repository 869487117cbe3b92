import type { FiaEventDetails, Route } from '@/model/types'

/** What an event must state, in the order of the dialog. */
const REQUIRED_DETAILS = [
  'eventName',
  'startDate',
  'endDate',
  'location',
  'iocCountryCode',
  'timeZone',
] as const satisfies (keyof FiaEventDetails)[]

export type RequiredDetail = (typeof REQUIRED_DETAILS)[number]

export const missingDetails = (details: FiaEventDetails): RequiredDetail[] =>
  REQUIRED_DETAILS.filter((key) => !String(details[key] ?? '').trim())

/** What the export starts with: the details of the last one, else what the roadbook tells. */
export function detailsFromRoadbook(
  { name, stageDate, startlocation, fiaEventDetails }: Route,
  timeZone: string | null,
  today = new Date().toISOString().slice(0, 10),
): FiaEventDetails {
  const date = stageDate || today
  return {
    eventName: name || '',
    startDate: date,
    endDate: date,
    location: startlocation || '',
    timeZone: timeZone ?? '',
    ...fiaEventDetails,
  }
}
