import type { Point } from '@/model/elements'

export interface Size {
  width: number
  height: number
}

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

/** The room that something of this size takes when it is turned about its middle. */
export function turnedSize({ width, height }: Size, degrees: number): Size {
  const angle = (degrees * Math.PI) / 180
  const [cos, sin] = [Math.abs(Math.cos(angle)), Math.abs(Math.sin(angle))]
  return { width: width * cos + height * sin, height: width * sin + height * cos }
}

/** Boxes that only touch don't cover each other. */
export function covers(one: Box, other: Box): boolean {
  return (
    one.left < other.right - 0.01 &&
    other.left < one.right - 0.01 &&
    one.top < other.bottom - 0.01 &&
    other.top < one.bottom - 0.01
  )
}

export const contains = (outer: Box, inner: Box) =>
  outer.left <= inner.left &&
  outer.top <= inner.top &&
  outer.right >= inner.right &&
  outer.bottom >= inner.bottom

export const widen = ({ left, right, ...box }: Box, by: number): Box => ({
  ...box,
  left: left - by,
  right: right + by,
})

/** How far the edge of a text's own place may reach into the margin. */
const MARGIN = 3

/** True for a box that is whole there, but for the white at its edges. */
export const isWithin = (area: Box, box: Box) =>
  box.left >= area.left - MARGIN &&
  box.right <= area.right + MARGIN &&
  box.top >= area.top - MARGIN &&
  box.bottom <= area.bottom + MARGIN

export const sizeOf = ({ left, top, right, bottom }: Box): Size => ({
  width: right - left,
  height: bottom - top,
})

export const middleOf = ({ left, top, right, bottom }: Box): Point => ({
  x: (left + right) / 2,
  y: (top + bottom) / 2,
})

/** None for a box that has been cut away. */
export const areaOf = ({ left, top, right, bottom }: Box): number =>
  Math.max(0, right - left) * Math.max(0, bottom - top)

const isBox = ({ left, top, right, bottom }: Box) => right - left > 0.01 && bottom - top > 0.01

/** More free boxes than a cell has that anybody has drawn: among those of a damaged file the largest will do. */
const MOST_BOXES = 30

/** The largest boxes within the area that nothing taken reaches into. */
export function freeBoxes(area: Box, taken: readonly Box[]): Box[] {
  let free = [area]
  for (const one of taken) {
    const hit = free.filter((box) => covers(box, one))
    const beside = hit
      .flatMap((box) => [
        { ...box, right: one.left },
        { ...box, left: one.right },
        { ...box, bottom: one.top },
        { ...box, top: one.bottom },
      ])
      .filter(isBox)
    const left = [...free.filter((box) => !hit.includes(box)), ...beside]
    free = left.filter(
      (box, i) =>
        !left.some((other, j) => i !== j && contains(other, box) && (j < i || !contains(box, other))),
    )
    if (free.length > MOST_BOXES)
      free = free.toSorted((box, other) => areaOf(other) - areaOf(box)).slice(0, MOST_BOXES)
  }
  return free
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
