import { nextTick } from 'vue'
import { CELL_CLASS } from '@/components/cell/cell'

/** Has the focus while no row is selected, so that keys change none. */
export const LIST_ID = 'waypoint-list'

const drawingWithFocus = () => document.activeElement?.closest('.waypoint > .cell')

/** By it, the same drawing is found in another row. */
const classOf = (drawing: Element): string =>
  Object.values(CELL_CLASS).find((name) => drawing.classList.contains(name))!

export function focusDrawing(row: Element, name: string, focusVisible = false): void {
  row.querySelector<HTMLElement>(`.${name}`)?.focus({ preventScroll: true, focusVisible })
}

function focusSelected(name: string): void {
  const row = document.querySelector('.waypoint.selected')
  if (row) focusDrawing(row, name)
  else document.getElementById(LIST_ID)?.focus({ preventScroll: true })
}

/** Keys that went to the drawing of another row, or to none, go to the same one in this row. */
export function takeFocus(row: Element): void {
  const before = drawingWithFocus()
  if (before && !row.contains(before)) focusDrawing(row, classOf(before), before.matches(':focus-visible'))
  else if (document.activeElement?.id === LIST_ID) focusDrawing(row, CELL_CLASS.tulip)
}

/** A row that is no longer selected gives up the keys. */
export function leaveFocus(row: Element): void {
  const focused = document.activeElement
  if (focused?.matches('.waypoint > .cell') && row.contains(focused)) focusSelected(classOf(focused))
}

/** When a row goes, the keys that went to it go to the one that is selected then. */
export function handOnFocus(row: Element): void {
  const focused = drawingWithFocus()
  if (!focused || !row.contains(focused)) return
  const name = classOf(focused)
  void nextTick(() => document.activeElement === document.body && focusSelected(name))
}
