import type { ProgramStore } from '@/stores'
import { deleteSelection, hasRowSelected, selectWholeRoute } from '@/stores/roadbook/selectedRange'
import { copyWaypoints, cutWaypoints, pasteWaypoints } from '@/stores/roadbook/waypointClipboard'
import { cmdOrCtrl } from '@/utils/keyTarget'

const operations = { copy: copyWaypoints, cut: cutWaypoints, paste: pasteWaypoints }

const IN_LIST = '.waypoint > .cell, #waypoint-list'

/** A drawing with the focus answers these keys itself, unless its row is meant as a whole. */
const takesWaypoints = (focused: Element): boolean =>
  focused === document.body || focused.matches(`#roadbook-map canvas, ${IN_LIST}`)

/** A click anywhere on the page leaves a caret there, and the browser names its place as the target. */
function isForPage({ target }: Event, focused: Element): boolean {
  if (target === document.body) return true
  return takesWaypoints(focused) && getSelection()?.type !== 'Range'
}

/** Copies, cuts and pastes whole waypoints while no text field or other control has the focus. */
export function handleWaypointClipboard(store: ProgramStore): void {
  /** A quick hand pastes before the clipboard has what was cut. */
  let before: Promise<unknown> = Promise.resolve()

  const cutCopyPaste = async (event: ClipboardEvent) => {
    const focused = document.activeElement
    if (!focused || !isForPage(event, focused)) return
    event.stopPropagation()
    event.preventDefault()
    const type = event.type as keyof typeof operations
    const isMeant = type === 'paste' || !focused.matches(IN_LIST) || hasRowSelected(store)
    if (isMeant && takesWaypoints(focused)) {
      if (type === 'paste') await before
      const operation = operations[type](store)
      before = operation.catch(() => {})
      await operation
    }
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
