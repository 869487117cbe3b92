import { platform } from '@/api/platformAPI'
import type { Waypoint } from '@/model/types'
import { copiedText, readCopied } from '@/serializers/json/copiedWaypoints'
import type { ProgramStore } from '..'
import { takeIn } from './takeIn'
import { selectedRange } from './selectedRange'

function selectedWaypoints({ state: { roadbook } }: ProgramStore): Waypoint[] {
  const { boundingBoxSelection } = roadbook
  if (!boundingBoxSelection.length) return selectedRange(roadbook)
  return boundingBoxSelection.flatMap((index) => roadbook.roadbook.waypoints[index] ?? [])
}

/** Answers whether there was anything to copy. Fails when the clipboard does not take it. */
export async function copyWaypoints(store: ProgramStore): Promise<boolean> {
  const waypoints = selectedWaypoints(store)
  if (!waypoints.length) return false
  await platform.clipboard.writeRTF(copiedText(waypoints, store.state.roadbook.roadbook))
  return true
}

export async function cutWaypoints(store: ProgramStore): Promise<void> {
  const { roadbook: state } = store.state
  const isBox = state.boundingBoxSelection.length > 0
  const cut = selectedWaypoints(store)
  if (!(await copyWaypoints(store))) return
  // A quick hand may have selected others by the time that the clipboard has these.
  const positions = cut.map(({ t_uuid }) => state.revisions.indexOf(t_uuid)).filter((index) => index >= 0)
  if (!positions.length) return
  if (isBox) {
    store.commit('setBoundingBoxSelection', positions)
    return store.dispatch('deleteBoundingBoxSelection')
  }
  store.commit('waypointSelected', positions[0]!)
  state.multiSelectEnd = positions.length > 1 ? positions.at(-1)! : -1
  await store.dispatch('deleteSelectedWaypoint')
}

/** Puts copied waypoints behind the selected one, or where they are told to go. Answers whether there were any. */
export async function pasteWaypoints(store: ProgramStore, at?: number): Promise<boolean> {
  const copied = readCopied(await platform.clipboard.readRTF())
  if (!copied.waypoints.length) return false
  const waypoints = await takeIn(store, copied)
  const { selectedWptId, roadbook } = store.state.roadbook
  const last = roadbook.waypoints.length
  const behindSelected = selectedWptId < 0 ? last : Math.min(selectedWptId + 1, last)
  store.commit('insertWaypointsAt', { index: at ?? behindSelected, waypoints })
  return true
}
