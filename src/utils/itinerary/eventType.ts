import type { Format } from '@/model/types'
import type { EventType } from '@/types/itinerary'

/** The discipline of a roadbook; a format that is not known counts as a stage rally. */
export function getEventType(format: Format | undefined): EventType {
  return format === 'cross_country' || format === 'cross_country_dakar' ? 'CrossCountry' : 'StageRally'
}
