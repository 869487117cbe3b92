import type { Translate } from '../../configs/i18n'
import type { TrackColorWarning } from '../../model/types'

export interface RecalculationContext {
  translate: Translate
  /** The build-time switch; off, the itinerary's warnings are not kept. */
  organizerSuite: boolean
}

/** What a recalculation found beside what it wrote into the route. */
export interface Recalculation {
  /** Longest stretch between refuelling points, in the route's unit. */
  fuelRange: number
  /** Every warning, those of a switched-off organiser suite included; the route keeps the others. */
  findings: TrackColorWarning[]
}
