import { cmdOrCtrl } from '@/components/basic/cmdOrCtrl'
import type { ProgramStore } from '@/stores'
import { deleteSelection, selectWholeRoute } from '@/stores/roadbook/selectedRange'
import { copyWaypoints, cutWaypoints, pasteWaypoints } from '@/stores/roadbook/waypointClipboard'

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

/** Selects the route, and deletes or drops the selection, while nothing on the page has the focus. */
export function handleSelectionKeys(store: ProgramStore): void {
  // Before the menu, whose answer comes by way of the core: the next key would overtake it.
  document.addEventListener('keydown', (event) => {
    if (event.target !== document.body || event.defaultPrevented || event.repeat) return
    if (cmdOrCtrl(event) && event.key.toLowerCase() === 'a') {
      event.preventDefault()
      selectWholeRoute(store)
    } else if (event.key === 'Escape') store.commit('clearBoundingBoxSelection')
    // Backspace may still be meant for a field that has just closed.
    else if (event.key === 'Delete' && !store.state.view.geoSafetyModeActive) void deleteSelection(store)
  })
}
