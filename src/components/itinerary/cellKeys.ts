import { nextTick, ref, type ShallowRef } from 'vue'
import type { EditedColumn } from '@/utils/itinerary/cellEdits'

const MOVES: Partial<Record<string, [step: 1 | -1, sameColumn?: boolean]>> = {
  ArrowLeft: [-1],
  ArrowRight: [1],
  ArrowUp: [-1, true],
  ArrowDown: [1, true],
}

/**
 * Walks through the cells that can be typed in: one Tab leads into the table and one out of it, arrow keys go
 * from cell to cell, and typing opens one with `edit`, which gets the row's key.
 */
export function useCellKeys(
  body: Readonly<ShallowRef<HTMLElement | null>>,
  edit: (row: string, column: EditedColumn) => void,
) {
  const isInside = ref(false)

  const cells = () => [...(body.value?.querySelectorAll<HTMLElement>('td[data-column]') ?? [])]
  const rowOf = (cell: HTMLElement) => cell.closest<HTMLElement>('tr')?.dataset.key

  async function focusCell(row: string, column: EditedColumn): Promise<void> {
    await nextTick()
    cells()
      .find((cell) => rowOf(cell) === row && cell.dataset.column === column)
      ?.focus()
  }

  function moveFocus(step: 1 | -1, sameColumn = false): void {
    const now = document.activeElement as HTMLElement
    const all = cells().filter((cell) => !sameColumn || cell.dataset.column === now.dataset.column)
    all[all.indexOf(now) + step]?.focus()
  }

  function onKey(event: KeyboardEvent): void {
    const cell = event.target as HTMLElement
    const row = rowOf(cell)
    const column = cell.dataset.column as EditedColumn | undefined
    if (!column || !row || event.ctrlKey || event.metaKey || event.altKey) return
    const move = MOVES[event.key]
    if (move) moveFocus(...move)
    else if (event.key === 'Enter' || event.key === 'F2') edit(row, column)
    else {
      // The sign goes on into the field that opens, and takes the place of its text.
      if (event.key.length === 1 && event.key !== ' ') edit(row, column)
      return
    }
    event.preventDefault()
    event.stopPropagation()
  }

  return { isInside, focusFirst: () => cells()[0]?.focus(), focusCell, moveFocus, onKey }
}
