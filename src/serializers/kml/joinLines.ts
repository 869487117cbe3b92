import type { ImportPoint } from '@/serializers/trackImport/importPoint'

export interface Line {
  points: readonly ImportPoint[]
  /** The folder that it stands in. */
  folder: number
}

/** Points that are driven one after the other, in one line or in several that go on from each other. */
type Drive = Line['points'][]

const isSamePlace = (a: ImportPoint, b: ImportPoint) => a.lat === b.lat && a.lon === b.lon

/**
 * Joins the lines of a map end to end. Maps draw a road twice: as a track and again as a placemark, or in folders of
 * zones and stages beside the whole. What lies point for point on another part of the track is left out, unless
 * something else was driven in between: then the road is driven again. In `trackFolder` no line is drawn twice, and the
 * zones beside it don't go on from each other: on a road out and back one may begin where another one ends.
 */
export function joinLines(lines: readonly Line[], trackFolder?: number): ImportPoint[] {
  const folders = new Map<number, Drive[]>()
  let before: Line | undefined
  for (const line of lines) {
    const drives = folders.get(line.folder) ?? []
    folders.set(line.folder, drives)
    const isOneDrive =
      trackFolder === undefined ? before && goesOn(before.points, line.points) : line.folder === trackFolder
    if (before?.folder === line.folder && isOneDrive) drives.at(-1)!.push(line.points)
    else drives.push([line.points])
    before = line
  }
  const driven = [...folders.values()].map((drives) =>
    withoutCopies(
      drives,
      (part, whole) => liesOn(part, whole, whole[0]!.length),
      (part, whole) => liesOn(reversed(part), reversed(whole), whole.at(-1)!.length),
    ),
  )
  const isDrawnOver = (part: Drive[], whole: Drive[]) =>
    part.every((drive) => whole.some((other) => liesOn(drive, other)))
  const joined = withoutCopies(driven, isDrawnOver, isDrawnOver).flat(2)
  return joined.flatMap((line, i) => (i && meets(joined[i - 1]!, line) ? line.slice(1) : line))
}

/** Whether a line begins where the one before ends. */
const meets = (before: Line['points'], line: Line['points']) => isSamePlace(before.at(-1)!, line[0]!)

function goesOn(before: Line['points'], line: Line['points']): boolean {
  const isSame = before.length === line.length && before.every((point, i) => isSamePlace(point, line[i]!))
  return !isSame && meets(before, line)
}

/** Leaves out what lies on its neighbour, told apart by whether the copy comes before or behind it. */
function withoutCopies<Part>(
  parts: readonly Part[],
  isCopyBefore: (part: Part, whole: Part) => boolean,
  isCopyBehind: (part: Part, whole: Part) => boolean,
): Part[] {
  const left: Part[] = []
  for (const part of parts) {
    if (left.length && isCopyBehind(part, left.at(-1)!)) continue
    while (left.length && isCopyBefore(left.at(-1)!, part)) left.pop()
    left.push(part)
  }
  return left
}

const reversed = (drive: Drive): Drive => drive.map((line) => line.toReversed()).reverse()

/** Where lines meet, their common point stands twice. */
const pointsOf = (drive: Drive) =>
  drive.flat().filter((point, i, points) => !i || !isSamePlace(point, points[i - 1]!))

/** Whether a drive lies point for point on another one, and begins there on the first so many points. */
function liesOn(part: Drive, whole: Drive, within = Infinity): boolean {
  const road = pointsOf(whole)
  const points = pointsOf(part)
  // The last point of a line is the first of the next one.
  const most = whole.length > 1 ? within - 1 : within
  return road.some(
    (_, start) =>
      start < most &&
      start + points.length <= road.length &&
      points.every((point, i) => isSamePlace(point, road[start + i]!)),
  )
}
