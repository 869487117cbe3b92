import type { TulipDrawing } from '@/model/elements'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Waypoint } from '@/model/types'
import { toStoredHeader } from './headerTexts'
import { lineAt, memberOpening, memberText, storedText } from './storedText'
import { untouchedTrack } from './untouchedTulip'

/** Depth of a waypoint in the file: route, list, waypoint. */
const DEPTH = 3

/** Enough to be quick, few enough to be written again when one of them changes. */
const BATCH = 64

/** Neighbours that were written in one go: a text for each would cost more to keep than to write. */
interface Batch {
  waypoints: Waypoint[]
  /** Without their `waypointid`s, which alone change in place. */
  text: string
  /** Where in the text each `waypointid` belongs. */
  idPlaces: number[]
}

/** By their first waypoint. An edit puts another record into the route, so a text holds as long as the records. */
const batches = new WeakMap<Waypoint, Batch>()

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

function writeBatch(waypoints: readonly Waypoint[], from: number): Batch {
  const batch: Batch = { waypoints: [], text: '', idPlaces: [] }
  let text = ''
  for (let i = from; i < waypoints.length && i < from + BATCH; i++) {
    const waypoint = waypoints[i]!
    if (i > from && batches.has(waypoint)) break
    text += (i > from ? ',' : '') + lineAt(DEPTH)
    let isFirst = true
    for (const member in waypoint) {
      const value = waypoint[member as keyof Waypoint]
      const opening = value === undefined ? '' : memberOpening(member, DEPTH + 1, isFirst)
      if (!opening) continue
      text += opening
      isFirst = false
      if (member === 'waypointid') batch.idPlaces.push(text.length)
      else if (member === 'tulip') text += tulipText(waypoint.tulip)
      else if (member === 'sectionHeader' && waypoint.sectionHeader)
        text += storedText(toStoredHeader(waypoint.sectionHeader), DEPTH + 1)
      else text += memberText(member, value, DEPTH + 1)
    }
    batch.waypoints.push(waypoint)
    // One without a number takes that of its place.
    if (batch.idPlaces.length < batch.waypoints.length) {
      text += memberOpening('waypointid', DEPTH + 1, isFirst)
      batch.idPlaces.push(text.length)
    }
    text += lineAt(DEPTH) + '}'
  }
  batch.text = text
  batches.set(waypoints[from]!, batch)
  return batch
}

function batchAt(waypoints: readonly Waypoint[], from: number): Batch {
  const known = batches.get(waypoints[from]!)
  const stands = known?.waypoints.every((waypoint, i) => waypoint === waypoints[from + i])
  return known && stands ? known : writeBatch(waypoints, from)
}

/**
 * The route's `waypoints` as the file has them, in parts; only what is new since the last time is written.
 */
export function* waypointsText(waypoints: readonly Waypoint[]): Generator<string> {
  if (!waypoints.length) return yield '[]'
  let index = 0
  while (index < waypoints.length) {
    const { text, idPlaces } = batchAt(waypoints, index)
    let part = index ? ',' : '['
    let start = 0
    for (const place of idPlaces) {
      part += text.slice(start, place) + (waypoints[index]!.waypointid ?? index)
      start = place
      index++
    }
    yield part + text.slice(start)
  }
  yield lineAt(DEPTH - 1) + ']'
}
