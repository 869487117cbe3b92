import type { Point } from '../../../model/elements'
import type { Size } from '../tulip/frame'

/** A part of a cell, in drawing units from its top left corner. */
export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

export const boxAround = ({ x, y }: Point, width: number, height = width): Box => ({
  left: x - width / 2,
  top: y - height / 2,
  right: x + width / 2,
  bottom: y + height / 2,
})

/** Boxes that only touch don't cover each other. */
export function covers(one: Box, other: Box): boolean {
  return (
    one.left < other.right - 0.01 &&
    other.left < one.right - 0.01 &&
    one.top < other.bottom - 0.01 &&
    other.top < one.bottom - 0.01
  )
}

const contains = (outer: Box, inner: Box) =>
  outer.left <= inner.left &&
  outer.top <= inner.top &&
  outer.right >= inner.right &&
  outer.bottom >= inner.bottom

const ascending = (values: number[]) => [...new Set(values)].sort((a, b) => a - b)

/** The largest boxes within the area that nothing taken reaches into. */
export function freeBoxes(area: Box, taken: readonly Box[]): Box[] {
  const inside = taken.filter((box) => covers(area, box))
  const xs = ascending([area.left, area.right, ...inside.flatMap((box) => [box.left, box.right])])
  const ys = ascending([area.top, area.bottom, ...inside.flatMap((box) => [box.top, box.bottom])])
  const free: Box[] = []
  for (const left of xs)
    for (const top of ys)
      for (const right of xs.filter((x) => x > left))
        for (const bottom of ys.filter((y) => y > top)) {
          const box = { left, top, right, bottom }
          if (contains(area, box) && !inside.some((one) => covers(one, box))) free.push(box)
        }
  return free.filter((box) => !free.some((other) => other !== box && contains(other, box)))
}

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high)

/** The place nearest to `home` at which something of this size lies within the box. */
export function placeWithin({ left, top, right, bottom }: Box, { width, height }: Size, home: Point): Point {
  return {
    x: clamp(home.x, left + width / 2, right - width / 2),
    y: clamp(home.y, top + height / 2, bottom - height / 2),
  }
}

const holds = (room: number, length: number) => room > length - 0.01

/** The free place nearest to `home`; none where nothing of this size fits in. */
export function nearestPlace(free: readonly Box[], size: Size, home: Point): Point | undefined {
  const places = free
    .filter(
      ({ left, top, right, bottom }) => holds(right - left, size.width) && holds(bottom - top, size.height),
    )
    .map((box) => placeWithin(box, size, home))
  // Aside rather than down: a line reads on.
  const distance = ({ x, y }: Point) => Math.hypot(x - home.x, 2 * (y - home.y))
  return places.sort((one, other) => distance(one) - distance(other))[0]
}
