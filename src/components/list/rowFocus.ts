import { nextTick } from 'vue'
import { CELL_CLASS } from '@/components/cell/cell'

const drawingWithFocus = () => document.activeElement?.closest('.waypoint > .cell')

/** By it, the same drawing is found in another row. */
const classOf = (drawing: Element): string =>
  Object.values(CELL_CLASS).find((name) => drawing.classList.contains(name))!

export function focusDrawing(row: Element | undefined, name: string, focusVisible = false): void {
  row?.querySelector<HTMLElement>(`.${name}`)?.focus({ preventScroll: true, focusVisible })
}

/** Keys that went to the drawing of another row go to the same one in this row. */
export function takeFocus(row: Element): void {
  const before = drawingWithFocus()
  if (before && !row.contains(before)) focusDrawing(row, classOf(before), before.matches(':focus-visible'))
}

/** When a row goes, the keys that went to it go to the one before it, or else after it. */
export function handOnFocus(row: Element): void {
  const focused = drawingWithFocus()
  if (!focused || !row.contains(focused)) return
  const rows = [...document.querySelectorAll('.waypoint')]
  const place = rows.indexOf(row)
  const nearest = [...rows.slice(0, place).toReversed(), ...rows.slice(place + 1)]
  const name = classOf(focused)
  void nextTick(() => {
    if (document.activeElement !== document.body) return
    focusDrawing(
      nearest.find(({ isConnected }) => isConnected),
      name,
    )
  })
}
