import { CELL_CLASS } from '@/components/cell/cell'
import { DEFAULT_ICON_WIDTH } from '@/constants'
import type { IconRecord } from '@/model/icons/iconRecord'
import { carryIcon } from './dragging'

const DRAWINGS = Object.values(CELL_CLASS)
  .map((name) => `.${name}`)
  .join()

/** The drawing that was worked on last. */
let drawing: Element | null = null
document.addEventListener('focusin', ({ target }) => {
  drawing = (target as Element).closest(DRAWINGS) ?? drawing
})

/** Lets an icon go over the middle of that drawing, which then has the keys to move it. */
export function placeByKeys(icon: IconRecord): void {
  if (!drawing?.isConnected) return
  const dataTransfer = new DataTransfer()
  carryIcon(dataTransfer, icon, { x: DEFAULT_ICON_WIDTH / 2, y: DEFAULT_ICON_WIDTH / 2 })
  drawing.scrollIntoView({ block: 'nearest' })
  const { left, top, width, height } = drawing.getBoundingClientRect()
  const at = { clientX: left + width / 2, clientY: top + height / 2 }
  for (const type of ['dragenter', 'drop'])
    drawing.dispatchEvent(new DragEvent(type, { ...at, dataTransfer, bubbles: true, cancelable: true }))
}
