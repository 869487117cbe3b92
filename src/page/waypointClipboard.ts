import { platform } from '@/api/platformAPI'
import type { Waypoint } from '@/model/types'
import { copiedText, readCopied } from '@/serializers/json/copiedWaypoints'
import type { ProgramStore } from '@/stores'
import { selectedRange } from '@/stores/roadbook/selectedRange'

function selectedWaypoints({ state: { roadbook } }: ProgramStore): Waypoint[] {
  const { boundingBoxSelection } = roadbook
  if (!boundingBoxSelection.length) return selectedRange(roadbook)
  return boundingBoxSelection.flatMap((index) => roadbook.roadbook.waypoints[index] ?? [])
}

async function copyWaypoints(store: ProgramStore): Promise<boolean> {
  const waypoints = selectedWaypoints(store)
  if (!waypoints.length) return false
  await platform.clipboard.writeRTF(copiedText(waypoints))
  return true
}

async function cutWaypoints(store: ProgramStore): Promise<void> {
  if (!(await copyWaypoints(store))) return
  const isBox = store.state.roadbook.boundingBoxSelection.length > 0
  await store.dispatch(isBox ? 'deleteBoundingBoxSelection' : 'deleteSelectedWaypoint')
}

async function pasteWaypoints(store: ProgramStore): Promise<void> {
  const waypoints = readCopied(await platform.clipboard.readRTF())
  if (!waypoints.length) return
  const { selectedWptId, roadbook } = store.state.roadbook
  const last = roadbook.waypoints.length
  const index = selectedWptId < 0 ? last : Math.min(selectedWptId + 1, last)
  store.commit('insertWaypointsAt', { index, waypoints })
}

const operations = { copy: copyWaypoints, cut: cutWaypoints, paste: pasteWaypoints }

/** A drawing with the focus answers these keys itself, unless its row is meant as a whole. */
const takesWaypoints = (focused: Element | null): boolean =>
  focused === document.body || focused?.matches('#roadbook-map canvas, .waypoint > .cell') === true

/** A click anywhere on the page leaves a caret there, and the browser names its place as the target. */
function isForPage({ target }: Event): boolean {
  if (target === document.body) return true
  return takesWaypoints(document.activeElement) && getSelection()?.type !== 'Range'
}

/** Copies, cuts and pastes whole waypoints while no text field or other control has the focus. */
export function handleWaypointClipboard(store: ProgramStore): void {
  const cutCopyPaste = async (event: ClipboardEvent) => {
    if (!isForPage(event)) return
    event.stopPropagation()
    event.preventDefault()
    const focused = document.activeElement
    if (!focused) return
    const type = event.type as keyof typeof operations
    if (takesWaypoints(focused)) await operations[type](store)
    focused.dispatchEvent(new ClipboardEvent(type))
  }
  for (const type of Object.keys(operations))
    window.addEventListener(type, (event) => void cutCopyPaste(event as ClipboardEvent))
}
