import type { Waypoint } from '@/model/types'
import type { ControlNames } from '@/utils/controls/controlIdentifiers'
import type { Allowance } from './allowance'
import type { DueTimes } from './dueTimes'

/** What has been worked out about a waypoint when its rows are written. */
export interface Visit extends DueTimes {
  waypoint: Waypoint
  position: number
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
  /** From the due time printed before, in minutes. */
  minutesSinceDue: number
  /** What a neutralisation or transfer that opens here takes. */
  zoneSeconds: number
}
