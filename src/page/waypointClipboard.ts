import { platform } from '@/api/platformAPI'
import type { Waypoint } from '@/model/types'
import { copiedText, readCopied } from '@/serializers/native/copiedWaypoints'
import type { ProgramStore } from '@/stores'

function selectedWaypoints({ state: { roadbook } }: ProgramStore): Waypoint[] {
  const { boundingBoxSelection, selectedWptId, multiSelectEnd } = roadbook
  const { waypoints } = roadbook.roadbook
  if (boundingBoxSelection.length) return boundingBoxSelection.flatMap((index) => waypoints[index] ?? [])
  if (selectedWptId < 0) return []
  const other = multiSelectEnd < 0 ? selectedWptId : multiSelectEnd
  return waypoints.slice(Math.min(selectedWptId, other), Math.max(selectedWptId, other) + 1)
}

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

export async function pasteWaypoints(store: ProgramStore): Promise<void> {
  const waypoints = readCopied(await platform.clipboard.readRTF())
  if (!waypoints.length) return
  const { selectedWptId, roadbook } = store.state.roadbook
  const last = roadbook.waypoints.length
  const index = selectedWptId < 0 ? last : Math.min(selectedWptId + 1, last)
  store.commit('insertWaypointsAt', { index, waypoints })
}

const operations = { copy: copyWaypoints, cut: cutWaypoints, paste: pasteWaypoints }

/** Copies, cuts and pastes whole waypoints while no text field or other control has the focus. */
export function handleWaypointClipboard(store: ProgramStore): void {
  const cutCopyPaste = async (event: ClipboardEvent) => {
    if (event.target !== document.body) return
    event.stopPropagation()
    event.preventDefault()
    const focused = document.activeElement
    if (!focused) return
    const type = event.type as keyof typeof operations
    if (focused === document.body || focused.matches('#roadbook-map canvas')) await operations[type](store)
    focused.dispatchEvent(new ClipboardEvent(type))
  }
  for (const type of Object.keys(operations))
    window.addEventListener(type, (event) => void cutCopyPaste(event as ClipboardEvent))
}
