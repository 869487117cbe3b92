import type { Map as MapLibreMap } from 'maplibre-gl'

const MARGIN = 8

/** How far a stretch must move to lie within the limits; its start counts more than its end. */
export function shiftInto(start: number, end: number, from: number, to: number): number {
  const shift = Math.max(0, end - to)
  return start - shift < from ? start - from : shift
}

/** Pans the map so that the whole popup, which stays at its place, can be used, and the form of an area beside it. */
export function keepPopupInView(map: MapLibreMap, popup: HTMLElement): void {
  const box = popup.getBoundingClientRect()
  const area = map.getContainer().getBoundingClientRect()
  if (!box.width || !box.height) return
  const form = map.getContainer().parentElement?.querySelector('.area-form')?.getBoundingClientRect()
  const left = form && form.right + box.width + 2 * MARGIN <= area.right ? form.right : area.left
  const shift = (start: number, end: number, from: number, to: number, most: number) =>
    shiftInto(start, end, Math.max(from, 0) + MARGIN, Math.min(to, most) - MARGIN)
  const x = shift(box.left, box.right, left, area.right, innerWidth)
  const y = shift(box.top, box.bottom, area.top, area.bottom, innerHeight)
  if (Math.abs(x) < 1 && Math.abs(y) < 1) return
  map.panBy([Math.round(x), Math.round(y)], { duration: 250 })
}
