import type { ImportPoint } from '@/serializers/trackImport/importPoint'
import { positionKey } from '@/utils/route/track/ramerDouglasPeucker'

type Line = readonly ImportPoint[]

const isSamePlace = (a: ImportPoint, b: ImportPoint) => a.lat === b.lat && a.lon === b.lon

const isSameLine = (a: Line, b: Line) =>
  a.length === b.length && a.every((point, index) => isSamePlace(point, b[index]!))

/**
 * Joins the lines of a map end to end. Maps draw a road twice: as a track and again as a placemark, or
 * its stages over the whole. What lies point for point on another part of the track is left out, unless
 * it goes on where the line before it ends: then the road is driven again.
 */
export function joinLines(lines: readonly Line[]): ImportPoint[] {
  const drives: Line[][] = []
  lines.forEach((line, index) => {
    const before = lines[index - 1]
    const goesOn = before && isSamePlace(before.at(-1)!, line[0]!) && !isSameLine(before, line)
    if (goesOn) drives.at(-1)!.push(line)
    else drives.push([line])
  })
  const repeated = drives.length > 1 ? findRepeated(drives.map((drive) => drive.flat())) : undefined
  return drives.filter((_, index) => !repeated?.has(index)).flat(2)
}

/** Positions in the list of the drives that lie on another one; of two alike the later. */
function findRepeated(drives: Line[]): Set<number> {
  // Where lines meet, their common point stands twice.
  const routes = drives.map((drive) =>
    drive.filter((point, index) => !index || !isSamePlace(point, drive[index - 1]!)),
  )
  /** By the first two points, as far as there are: a map has many lines from one place. */
  const byStart = new Map<string, number[]>()
  const startAt = (route: Line, at: number, points: number) =>
    route
      .slice(at, at + points)
      .map(positionKey)
      .join(' ')
  routes.forEach((route, index) => {
    const start = startAt(route, 0, 2)
    const alike = byStart.get(start)
    if (alike) alike.push(index)
    else byStart.set(start, [index])
  })

  const repeated = new Set<number>()
  routes.forEach((whole, at) => {
    const leaveOut = (index: number, start: number) => {
      const part = routes[index]!
      const isOther = part.length < whole.length || (part.length === whole.length && index > at)
      if (isOther && !repeated.has(index) && liesAt(part, whole, start)) repeated.add(index)
    }
    whole.forEach((_, start) => {
      for (const points of [1, 2])
        byStart.get(startAt(whole, start, points))?.forEach((index) => leaveOut(index, start))
    })
  })
  return repeated
}

function liesAt(part: Line, whole: Line, start: number): boolean {
  return (
    start + part.length <= whole.length &&
    part.every((point, index) => isSamePlace(point, whole[start + index]!))
  )
}
