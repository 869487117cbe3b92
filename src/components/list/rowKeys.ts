import type { ProgramStore } from '@/stores'
import { hasRowSelected, selectWholeRoute } from '@/stores/roadbook/selectedRange'
import { cmdOrCtrl } from '@/utils/keyTarget'

/** A single click waits this long for a second one, in milliseconds. */
const DOUBLE_CLICK_MS = 250

/** Of all rows' clicks only the last waits: an earlier one would take selection and keys back from it. */
let pending: { select(): void; timer: ReturnType<typeof setTimeout> } | undefined

/** A key, or a press beside the rows, is meant for the row that was clicked before it. */
function settleBefore({ type, target }: Event): void {
  if (type === 'keydown' || !(target as Element).closest('.waypoint')) settleClick()
}

/** Selects a row and does the rest of a click on it, once there is no second one. */
export function clickSoon(select: () => void, follow: () => void): void {
  clearTimeout(pending?.timer)
  for (const use of ['keydown', 'mousedown']) window.addEventListener(use, settleBefore, true)
  const act = () => {
    pending = undefined
    select()
    follow()
  }
  pending = { select, timer: setTimeout(act, DOUBLE_CLICK_MS) }
}

/** What comes after a click finds its row selected, and keeps what it selects itself. */
export function settleClick(): void {
  if (!pending) return
  const { select, timer } = pending
  clearTimeout(timer)
  pending = undefined
  select()
}

/** The last press was beside the drawings: copied, cut and pasted are whole waypoints then. */
let areRowsMeant = false

export function meanRows(meant: boolean): void {
  areRowsMeant = meant
}

const NEIGHBOURS = { ArrowUp: 'selectPreviousWaypoint', ArrowDown: 'selectNextWaypoint' } as const

/**
 * Answers the keys that are meant for whole rows, before the drawing that has the focus gets them. They act on the
 * rows that are marked: after a deletion, a track point without a row may be selected.
 */
export function handleRowKeys(store: ProgramStore, event: KeyboardEvent): void {
  const { key, target, currentTarget: list, repeat } = event
  const isForList = target === list
  if (!isForList && !(areRowsMeant && (target as Element).closest('.waypoint'))) return
  if (cmdOrCtrl(event)) {
    if (key.toLowerCase() === 'a') selectWholeRoute(store)
    // The page answers those of the clipboard.
    else if (/^[cxv]$/i.test(key)) return event.stopPropagation()
    else return
  } else if (key === 'Delete' || key === 'Backspace') {
    if (!repeat && hasRowSelected(store)) void store.dispatch('deleteSelectedWaypoint')
  } else if (key === 'Escape') store.commit('clearBoundingBoxSelection')
  else if (isForList && (key === 'ArrowUp' || key === 'ArrowDown')) void store.dispatch(NEIGHBOURS[key])
  else return
  event.preventDefault()
  event.stopPropagation()
}
