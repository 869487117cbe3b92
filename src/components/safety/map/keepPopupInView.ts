import type { Map as MapLibreMap } from 'maplibre-gl'

const MARGIN = 8

/** How far a stretch must move to lie within the limits; its start counts more than its end. */
export function shiftInto(start: number, end: number, from: number, to: number): number {
  const shift = Math.max(0, end - to)
  return start - shift < from ? start - from : shift
}

/** Pans the map so that the whole popup, which stays at its place, can be used beside the planner's bars and form. */
export function keepPopupInView(map: MapLibreMap, popup: HTMLElement): void {
  const box = popup.getBoundingClientRect()
  if (!box.width || !box.height) return
  const around = map.getContainer().parentElement!
  const area = around.getBoundingClientRect()
  const free = around.querySelector('.panels')?.getBoundingClientRect() ?? area
  const left = around.querySelector('.area-form')?.getBoundingClientRect().right ?? area.left
  /** Within the narrower limits where it fits. */
  const shift = (start: number, end: number, narrow: [number, number], wide: [number, number]) => {
    const [from, to] = narrow[1] - narrow[0] >= end - start + 2 * MARGIN ? narrow : wide
    return shiftInto(start, end, from + MARGIN, to - MARGIN)
  }
  const x = shift(box.left, box.right, [left, area.right], [area.left, area.right])
  const y = shift(box.top, box.bottom, [free.top, free.bottom], [area.top, area.bottom])
  if (Math.abs(x) < 1 && Math.abs(y) < 1) return
  map.panBy([Math.round(x), Math.round(y)], { duration: 250 })
}
