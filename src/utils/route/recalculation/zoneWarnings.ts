/*
 * Turns the zone and stage ends collected along the track into warnings about those that don't
 * pair up. Each check goes through the same markers by itself and relies on their being in track
 * order. Speed zones are followed with a single open start, neutral zones and stages with a stack.
 * The results are joined check by check, so the warnings as a whole are not sorted by position.
 */
import type { TrackColorWarning } from '@/model/types'
import type { RecalculationContext } from './context'
import type { ZoneEnd, ZoneMarker } from './zones'

/**
 * `waypointId` carries the position in the track, while `ordinal` carries the number of the entry,
 * which the messages name. Without a scope the key is left out altogether.
 */
const warning = (
  type: string,
  { position, number }: ZoneMarker,
  message: string,
  scope?: 'itinerary',
): TrackColorWarning => ({
  type,
  ...(scope && { scope }),
  waypointId: position,
  ordinal: number,
  message,
})

/** Speed zones don't nest, and the end of a neutralisation or transfer closes an open one too. */
function checkSpeedZones(markers: readonly ZoneMarker[]): TrackColorWarning[] {
  const warnings: TrackColorWarning[] = []
  // One start is enough, as a second one before the finish does not open another zone.
  let open: ZoneMarker | null = null
  for (const marker of markers) {
    // `??=` keeps the earliest start: with DZ at #3 and #5 and FZ at #7, the zone of #3 is closed
    // and nothing is reported. The flag stands in for a `dz` marker that `ZoneWalk` leaves out on
    // the icon of a neutral start.
    if (marker.type === 'dz' || marker.opensSpeedZone) open ??= marker
    else if (marker.type === 'fz' && !open)
      warnings.push(
        warning(
          'unpaired_fz',
          marker,
          `Finish Zone (FZ) at Waypoint #${marker.number} Has No Matching Depart Zone (DZ)`,
        ),
      )
    else if (marker.type === 'fz' || marker.type === 'fn' || marker.type === 'ft') open = null
  }
  if (open)
    warnings.push(
      warning(
        'unpaired_dz',
        open,
        `Depart Zone (DZ) at Waypoint #${open.number} Has No Matching Finish Zone (FZ) - Orange Overlay Extends to End of Track`,
      ),
    )
  return warnings
}

/**
 * The two ends of one kind of neutral zone and their names in the messages, so that one check
 * serves both kinds.
 */
interface NeutralEnds {
  start: ZoneEnd
  startName: string
  finish: ZoneEnd
  finishName: string
}

const NEUTRALISATION: NeutralEnds = {
  start: 'dn',
  startName: 'Start Neutralization (DN)',
  finish: 'fn',
  finishName: 'Finish Neutralization (FN)',
}
const TRANSFER: NeutralEnds = {
  start: 'dt',
  startName: 'Start Transfer (DT)',
  finish: 'ft',
  finishName: 'Finish Transfer (FT)',
}

/**
 * A finish takes the latest open start: DN at #2 and #4 with FN at #6 leaves #2 to be reported.
 * Markers of the other kind are passed over, so a DN followed by an FT gives two warnings, one
 * from the call for each kind.
 */
function checkNeutralZones(markers: readonly ZoneMarker[], ends: NeutralEnds): TrackColorWarning[] {
  const warnings: TrackColorWarning[] = []
  const open: ZoneMarker[] = []
  for (const marker of markers) {
    if (marker.type === ends.start) open.push(marker)
    else if (marker.type === ends.finish && !open.pop())
      warnings.push(
        warning(
          'unpaired_fn',
          marker,
          `${ends.finishName} at Waypoint #${marker.number} Has No Matching ${ends.startName}`,
        ),
      )
  }
  for (const marker of open)
    warnings.push(
      warning(
        'unpaired_dn',
        marker,
        `${ends.startName} at Waypoint #${marker.number} Has No Matching ${ends.finishName} - Yellow Overlay Extends to End of Track`,
      ),
    )
  return warnings
}

function checkStages(
  markers: readonly ZoneMarker[],
  { translate }: RecalculationContext,
): TrackColorWarning[] {
  const warnings: TrackColorWarning[] = []
  const open: ZoneMarker[] = []
  let lastFinish: ZoneMarker | undefined
  // Where a stage ends on the waypoint that starts the next, its `ass` marker comes first and
  // empties the stack, so the start finds nothing unfinished.
  for (const marker of markers) {
    const n = marker.number
    if (marker.type === 'dss') {
      const unfinished = open.at(-1)
      if (unfinished) {
        const message = translate(
          'Waypoint #{{n}} — Selective Section Start, but the Section Started at Waypoint #{{m}} Has No Finish — Add an ASS Between Them or Remove One Start.',
          { n, m: unfinished.number },
        )
        warnings.push(warning('unclosed_special_stage', marker, message, 'itinerary'))
      }
      // Opened even after a warning, so each start can still take a finish: DSS at #1 and #4 with
      // ASS at #6 and #9 gives the warning at #4 alone.
      open.push(marker)
    } else if (marker.type === 'ass') {
      // A surplus finish does not become the last one: with DSS at #1 and ASS at #5, #8 and #9,
      // both later messages name #5.
      if (open.pop()) lastFinish = marker
      else {
        const message = lastFinish
          ? translate(
              'Waypoint #{{n}} — Selective Section Finish, but the Section Already Finished at Waypoint #{{m}} — Remove One Finish.',
              { n, m: lastFinish.number },
            )
          : `Arrive Selective Section (ASS) at Waypoint #${n} Has No Matching Depart Selective Section (DSS)`
        warnings.push(warning('orphan_ass', marker, message))
      }
    }
  }
  return warnings
}

/** Ends of zones and stages that have no counterpart. */
export function zoneWarnings(
  markers: readonly ZoneMarker[],
  context: RecalculationContext,
): TrackColorWarning[] {
  return [
    ...checkSpeedZones(markers),
    ...checkNeutralZones(markers, NEUTRALISATION),
    ...checkNeutralZones(markers, TRANSFER),
    ...checkStages(markers, context),
  ]
}
