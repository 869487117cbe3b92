import type { Waypoint } from '@/model/types'
import type { ItineraryAction } from '@/utils/controls/actions'
import type { ControlNames } from '@/utils/controls/controlIdentifiers'
import type { Allowance } from './allowance'
import type { DueTimes } from './dueTimes'

/** What has been worked out about a waypoint when its rows are written. */
export interface Visit extends DueTimes {
  waypoint: Waypoint
  position: number
  /** Leads the rows. */
  primary: ItineraryAction
  others: readonly ItineraryAction[]
  names: ControlNames
  allowance: Allowance
  leg: number
  /** From the start of the route. */
  km: number
  ssDistance: number | null
  liaison: number | null
  /** In force from here on. */
  speed: number
  closesNeutralisation: boolean
  /** What a neutralisation or transfer that opens here takes. */
  zoneSeconds: number
}
