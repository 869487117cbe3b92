/*
 * Walks the roadbook entries once in track order and writes the derived figures onto their
 * waypoints: numbers, distances, times, headings, dangers and the header in force. Steps in the
 * loop leave fields that later steps read, so their order matters: the zones set `t_ss` for the
 * restart, and the odometer sets the distances that the clock times. The walkers carry running
 * state from entry to entry and are made anew for each call. What depends on the following entry
 * is filled in by a second pass at the end.
 */
import { PROXINOTE_DISTANCE_CROSS_COUNTRY, PROXINOTE_DISTANCE_ROAD_RALLY } from '@/constants'
import { signMeaning } from '@/model/icons/meaning'
import type { Route, SectionHeader, Waypoint } from '@/model/types'
import { hasFuel } from '@/utils/controls/waypointIcons'
import { getEventType } from '@/utils/itinerary/eventType'
import { roadRallyDecimals } from '../distanceTexts'
import { printedPartial } from '../printedPartial'
import type { MeasuredTrack } from '../track/measuredTrack'
import { settleControlTimes } from './controlTimes'
import type { EntryDraft } from './entries'
import { HeaderWalk, zoneSectionKind } from './sectionHeaders'
import { ZoneWalk, type ZoneMarker } from './zones'

export interface WalkResult {
  /** Length of the route up to its last entry, in the roadbook's unit. */
  total: number
  /** Longest stretch between refuelling points. */
  fuelRange: number
  /**
   * In track order; where one stage ends and the next starts on the same waypoint, the `ass` comes
   * before the `dss`.
   */
  markers: ZoneMarker[]
}

/** Fills the drafts in track order with everything that rests on the track and the icons. */
export function walkEntries(
  route: Route,
  entries: readonly EntryDraft[],
  track: MeasuredTrack,
  unitsPerKm: number,
): WalkResult {
  const roadRally = route.current_style === 'road_rally'
  const stageRally = getEventType(route.current_style) === 'StageRally'
  const closeDistance = roadRally ? PROXINOTE_DISTANCE_ROAD_RALLY : PROXINOTE_DISTANCE_CROSS_COUNTRY
  const zones = new ZoneWalk()
  const headers = new HeaderWalk()
  const odometer = new Odometer()
  const stageClock = new StageClock(roadRallyDecimals(route.settings.hundredthsStyle))
  let ordinal = 1
  let controls = 0
  let checkpoints = 0
  let headerInForce: SectionHeader | undefined

  entries.forEach((entry, index) => {
    const { waypoint, tags, position } = entry
    const before = entries[index - 1]
    // An entry may lie many track points after the one before, so the leg is the sum of the
    // stretches between them. The first entry has no leg.
    entry.leg = before ? track.lengthBetween(before.position, position) * unitsPerKm : 0
    headers.settle(waypoint)
    const opensZoneSection = waypoint.sectionHeader !== undefined && zoneSectionKind(waypoint) !== null

    // Set before the number is given out, so the waypoint that restarts the count is itself number
    // 1.
    if (roadRally && (tags.dss || opensZoneSection)) ordinal = 1
    waypoint.t_ordinal = ordinal++
    waypoint.t_controlOrdinal = waypoint.waypointIcon ? ++controls : undefined

    zones.pass(entry)
    // Needs the `t_ss` that `zones.pass` has just written. It is still true on the finish of a
    // stage, so a header there restarts the distances too.
    const restarts = opensZoneSection || (waypoint.sectionHeader !== undefined && waypoint.t_ss === true)
    odometer.pass(entry, restarts)
    stageClock.pass(entry)

    waypoint.t_cap = track.cap(position)
    // From 170 to -170 degrees is a turn of 20: (-340 + 540) % 360 is 200, less 180.
    waypoint.t_headingChange = turn(track.headingIn(position), track.headingOut(position))
    waypoint.t_close = position > 0 && waypoint.t_partialDistance! < closeDistance
    readDangers(entry)
    readIconKind(waypoint)
    if (waypoint.t_cp) checkpoints++
    waypoint.t_cpn = checkpoints

    settleControlTimes(waypoint, stageRally)
    headers.pass(entry)
    // A stage start without a header of its own ends the header before it, as `undefined` is then
    // taken over.
    if (waypoint.sectionHeader || tags.dss) headerInForce = waypoint.sectionHeader
    waypoint.t_sectionHeader = waypoint.sectionHeader ? undefined : headerInForce
  })
  // Has to wait for the loop to end, since an entry's `t_close` and `t_danger3` are not set until
  // its own turn.
  lookAhead(entries)
  return { total: odometer.total, fuelRange: odometer.fuelRange, markers: zones.markers }
}

/** The change of heading, from -180 up to but not including 180. */
const turn = (arriving: number, leaving: number): number => ((leaving - arriving + 540) % 360) - 180

class Odometer {
  total = 0
  fuelRange = 0
  private sinceFuel = 0
  private printed = 0

  /** Distances restart on the waypoint itself at a section, and after it at a reset. */
  pass({ waypoint, tags, leg }: EntryDraft, restarts: boolean): void {
    this.total += leg
    this.sinceFuel += leg
    // Taken before refuelling clears the counter, so the leg that leads to the fuel still counts
    // towards the range.
    this.fuelRange = Math.max(this.fuelRange, this.sinceFuel)
    if (hasFuel(waypoint)) this.sinceFuel = 0
    this.printed = restarts ? 0 : this.printed + leg
    waypoint.t_deltaDistance = leg
    waypoint.t_partialDistance = restarts ? 0 : leg
    waypoint.t_distance = this.printed
    waypoint.t_reset = tags.reset
    // Cleared after the distance is written: with legs of 2 and 3 and a reset on the second, that
    // one shows 5, and a next leg of 4 shows 4.
    if (tags.reset) this.printed = 0
  }
}

/** The ideal time since the stage start; a leg is timed at the speed in force before it. */
class StageClock {
  private speed = 0
  private seconds = 0

  constructor(private readonly decimals: number) {}

  /** Timed over the distance that is printed, as crews and timekeepers work it out. */
  pass({ waypoint, tags }: EntryDraft): void {
    // Until a speed is known the time stands still, which also keeps the division below from a
    // speed of 0.
    if (this.speed > 0) {
      const starts = signMeaning(waypoint.waypointIcon?.gpx_tags).dss
      const way = printedPartial(waypoint.t_distance, waypoint.t_partialDistance, this.decimals)!
      // Distance over speed gives hours: 5 units at 50 an hour add 360 seconds.
      this.seconds = starts ? 0 : this.seconds + (way / this.speed) * 3600
    }
    // Changed only after the leg is timed, so a new speed counts from this waypoint on. Without a
    // speed tag the old one stays in force.
    this.speed = tags.speed ?? this.speed
    waypoint.t_tsdSeconds = this.seconds
    waypoint.t_speed = this.speed
  }
}

function readDangers({ waypoint, tags }: EntryDraft): void {
  waypoint.t_has_any_danger = tags.danger > 0
  // Danger 0 becomes `undefined`, so there is no number where there is no danger.
  waypoint.t_danger_number = tags.danger || undefined
  waypoint.t_danger2 = tags.danger2
  waypoint.t_danger3 = tags.danger === 3
}

/**
 * Must run before the checkpoints are counted, as the count reads `t_cp`.
 */
function readIconKind(waypoint: Waypoint): void {
  const { names } = signMeaning(waypoint.waypointIcon?.gpx_tags)
  waypoint.t_wps = names.has('wps')
  waypoint.t_wpe = names.has('wpe')
  waypoint.t_wpm = names.has('wpm')
  waypoint.t_wpc = names.has('wpc')
  waypoint.t_wpv = names.has('wpv')
  waypoint.t_wpn = names.has('wpn')
  waypoint.t_cp = names.has('checkpoint')
}

function lookAhead(entries: readonly EntryDraft[]): void {
  entries.forEach(({ waypoint }, index) => {
    // The last entry has no next one, and all three flags become false there.
    const next = entries[index + 1]?.waypoint
    waypoint.t_next_is_close = next?.t_close ?? false
    waypoint.t_next_has_danger_3 = next?.t_danger3 ?? false
    waypoint.t_next_has_header = next?.sectionHeader !== undefined
  })
}
