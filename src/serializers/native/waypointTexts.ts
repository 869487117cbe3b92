import type { TulipDrawing } from '../../model/elements'
import { getEmptyWaypoint } from '../../model/emptyWaypoint'
import type { Waypoint } from '../../model/types'
import { lineAt, memberOpening, memberText, storedText } from './storedText'
import { untouchedTrack } from './untouchedTulip'

/** Depth of a waypoint in the file: route, list, waypoint. */
const DEPTH = 3

/** Records that are written in one go: enough to be quick, few enough to be dropped one by one. */
const BATCH = 64

/** A waypoint's text without its `waypointid`, which alone changes in place. */
interface WaypointText {
  before: string
  after: string
}

/** An edit puts another record into the route, so a record's text holds as long as the record. */
const texts = new WeakMap<Waypoint, WaypointText>()

const untouchedTulip = (() => {
  const { tulip } = getEmptyWaypoint()
  const [before, after] = storedText(tulip, DEPTH + 1).split(tulip.elements[0]!.eId)
  return { before: before!, after: after! }
})()

function tulipText(tulip: TulipDrawing): string {
  const track = untouchedTrack(tulip)
  if (!track) return storedText(tulip, DEPTH + 1)
  return untouchedTulip.before + storedText(track.eId).slice(1, -1) + untouchedTulip.after
}

function writeBatch(waypoints: readonly Waypoint[], from: number): void {
  const written: { waypoint: Waypoint; start: number; id: number; end: number }[] = []
  let batch = ''
  for (let i = from; i < waypoints.length && written.length < BATCH; i++) {
    const waypoint = waypoints[i]!
    if (texts.has(waypoint)) break
    const start = batch.length
    let id = -1
    for (const member in waypoint) {
      const value = waypoint[member as keyof Waypoint]
      if (value === undefined) continue
      const opening = memberOpening(member, DEPTH + 1)
      if (!opening) continue
      batch += (batch.length === start ? '{' : ',') + opening
      if (member === 'waypointid') id = batch.length
      else if (member === 'tulip') batch += tulipText(waypoint.tulip)
      else batch += memberText(member, value, DEPTH + 1)
    }
    batch += batch.length === start ? '{}' : lineAt(DEPTH) + '}'
    written.push({ waypoint, start, id: id < 0 ? batch.length : id, end: batch.length })
  }
  for (const { waypoint, start, id, end } of written)
    texts.set(waypoint, { before: batch.slice(start, id), after: batch.slice(id, end) })
}

/** The route's `waypoints` as the file has them; only records that are new since the last time are written. */
export function waypointsText(waypoints: readonly Waypoint[]): string {
  if (!waypoints.length) return '[]'
  let list = ''
  for (let i = 0; i < waypoints.length; i++) {
    const waypoint = waypoints[i]!
    if (!texts.has(waypoint)) writeBatch(waypoints, i)
    const { before, after } = texts.get(waypoint)!
    list += (i ? ',' : '[') + lineAt(DEPTH) + before + (waypoint.waypointid ?? '') + after
  }
  return list + lineAt(DEPTH - 1) + ']'
}
