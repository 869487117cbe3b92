import { waypointMeaning } from '@/model/icons/meaning'
import type { Waypoint } from '@/model/types'
import { SPEED_ICONS } from '@/serializers/waypointNaming/speedIcons'
import { collectWaypointIcons } from '@/utils/controls/waypointIcons'
import { fieldsOf, listOf, type Fields } from '@/utils/data/unknownFields'
import { statedValue } from './applyNote'
import { VL_ACTOR } from './identity'

/** The signs that end a limit have no tag to tell them by. */
const endsLimit = (waypoint: Waypoint): boolean =>
  collectWaypointIcons(waypoint).some(({ id = '' }) => SPEED_ICONS.get(id)?.isEnd)

/** A limit holds from its sign to the one that ends it, to the end of its zone, or else to the next sign. */
export class SignedLimits {
  private limit: number | undefined
  private inZone = false

  /** The one in force from a waypoint on; undefined for none. */
  at(waypoint: Waypoint): number | undefined {
    const ends = this.inZone && !waypoint.t_midZone
    this.inZone = waypoint.t_midZone === true
    const signed = waypointMeaning(waypoint).speed
    if (signed !== null) this.limit = signed || undefined
    else if (ends || endsLimit(waypoint)) this.limit = undefined
    return this.limit
  }
}

/** The same limits read back from the notes of a dataset. */
export class StatedLimits {
  private limit: number | undefined
  private inZone = false

  /** The limit in force from a note on, whether it begins there, and the one that a sign ends there. */
  at(note: Fields): { limit?: number; begins: boolean; ended?: number } {
    const tokens = listOf(note.tokens)
    const finishes = tokens.includes('fz')
    const before = finishes && this.inZone ? undefined : this.limit
    this.inZone = !finishes && (this.inZone || tokens.includes('dz'))
    const limit = (this.limit = statedValue(note, 'speed'))
    // Our datasets state a limit at every note where it holds, others may do so only where it begins.
    const isOurs = fieldsOf(note.createdBy).systemId === VL_ACTOR.systemId
    return { limit, begins: limit !== before, ended: isOurs && limit === undefined ? before : undefined }
  }
}
