import type { Waypoint } from '@/model/types'
import type { EntryDraft } from './entries'

export type ZoneEnd = 'dss' | 'ass' | 'dz' | 'fz' | 'dn' | 'dt' | 'fn' | 'ft'

/** One end of a stage or zone, for the checks that pair them. */
export interface ZoneMarker {
  type: ZoneEnd
  position: number
  number: number
  /** On the start of a neutralisation or transfer: the same waypoint starts a speed zone. */
  opensSpeedZone?: boolean
}

/** Follows stages, speed zones and neutralisations along the track. */
export class ZoneWalk {
  readonly markers: ZoneMarker[] = []
  private inStage = false
  private inSpeedZone = false
  private inNeutralZone = false

  pass(entry: EntryDraft): void {
    this.passStage(entry)
    this.passSpeedZone(entry)
    this.passNeutralZone(entry)
    this.paint(entry.waypoint)
  }

  /** The colours of the track from here on. */
  private paint(waypoint: Waypoint): void {
    waypoint.t_baseColor = this.inStage ? 'red' : 'blue'
    waypoint.t_orangeActive = this.inSpeedZone
    waypoint.t_yellowActive = this.inNeutralZone
  }

  private mark(type: ZoneEnd, { position, number }: EntryDraft, opensSpeedZone?: boolean): void {
    this.markers.push({ type, position, number, opensSpeedZone })
  }

  private passStage(entry: EntryDraft): void {
    const { tags, waypoint } = entry
    // One stage may end where the next one starts.
    const goesOn = this.inStage && tags.ass && tags.dss
    if (goesOn) this.mark('ass', entry)
    if (tags.dss) {
      this.inStage = true
      this.mark('dss', entry)
    }
    // The finish itself is still run inside the stage.
    waypoint.t_ss = this.inStage
    if (tags.ass && !goesOn) {
      this.inStage = false
      this.mark('ass', entry)
    }
  }

  private passSpeedZone(entry: EntryDraft): void {
    const { tags, waypoint } = entry
    const type = waypoint.waypointIcon?.type
    const finish = tags.fz || type === 'fz'
    const start = !finish && (tags.dz || type === 'dz')
    waypoint.t_fz = finish && this.inSpeedZone
    waypoint.t_dz = start && !this.inSpeedZone
    if (finish && !isNeutralFinish(entry)) this.mark('fz', entry)
    if (start && type !== 'sn' && type !== 'dn' && type !== 'dt') this.mark('dz', entry)
    if (finish || start) this.inSpeedZone = start
    waypoint.t_midZone = this.inSpeedZone
  }

  private passNeutralZone(entry: EntryDraft): void {
    const { tags, waypoint } = entry
    const type = waypoint.waypointIcon?.type
    const finish = isNeutralFinish(entry)
    const transfer = tags.dt || type === 'dt'
    const start = !finish && (transfer || tags.dn || type === 'sn' || type === 'dn')
    waypoint.t_fn = finish && this.inNeutralZone
    waypoint.t_dn = start && !this.inNeutralZone
    if (finish) this.mark(tags.fn || type === 'fn' ? 'fn' : 'ft', entry)
    if (start) this.mark(transfer ? 'dt' : 'dn', entry, tags.dz || type === 'dz')
    if (finish || start) this.inNeutralZone = start
    waypoint.t_midZoneDN = this.inNeutralZone
  }
}

function isNeutralFinish({ tags, waypoint }: EntryDraft): boolean {
  const type = waypoint.waypointIcon?.type
  return tags.fn || tags.ft || type === 'fn' || type === 'ft'
}
