import { platform } from '@/api/platformAPI'
import type { Waypoint } from '@/model/types'
import { copiedText, readCopied } from '@/serializers/json/copiedWaypoints'
import type { ProgramStore } from '..'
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
  await platform.clipboard.writeRTF(copiedText(waypoints))
  return true
}

export async function cutWaypoints(store: ProgramStore): Promise<void> {
  if (!(await copyWaypoints(store))) return
  const isBox = store.state.roadbook.boundingBoxSelection.length > 0
  await store.dispatch(isBox ? 'deleteBoundingBoxSelection' : 'deleteSelectedWaypoint')
}

/** Puts copied waypoints behind the selected one, or where they are told to go. Answers whether there were any. */
export async function pasteWaypoints(store: ProgramStore, at?: number): Promise<boolean> {
  const waypoints = readCopied(await platform.clipboard.readRTF())
  if (!waypoints.length) return false
  const { selectedWptId, roadbook } = store.state.roadbook
  const last = roadbook.waypoints.length
  const behindSelected = selectedWptId < 0 ? last : Math.min(selectedWptId + 1, last)
  store.commit('insertWaypointsAt', { index: at ?? behindSelected, waypoints })
  return true
}
