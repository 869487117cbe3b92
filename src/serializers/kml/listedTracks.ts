import type { FilePoint, ImportPoint } from '@/serializers/trackImport/importPoint'
import { positionKey } from '@/utils/route/track/ramerDouglasPeucker'
import type { Line } from './joinLines'

/** A point placemark. */
export interface Place extends FilePoint {
  folder: number
  name: string
  hasTexts: boolean
}

/**
 * Leaves out the folders of places that only list a track's points once more, as converters write them: "Day 1-0",
 * "Day 1-1" and so on. Whoever places waypoints on all points of a line names them otherwise.
 */
export function withoutListedTracks(places: readonly Place[], lines: readonly Line[]): Place[] {
  const numbered = [...byFolder(places)].filter(([, listed]) =>
    listed.every(({ name }, index) => name.endsWith(`-${index}`)),
  )
  if (!numbered.length) return [...places]
  const tracks = new Set(
    [...byFolder(lines).values()].map((parts) => keysOf(parts.flatMap(({ points }) => points))),
  )
  const copies = new Set(
    numbered.flatMap(([folder, listed]) =>
      tracks.has(keysOf(listed.map(({ point }) => point))) ? folder : [],
    ),
  )
  return places.filter(({ folder }) => !copies.has(folder))
}

const keysOf = (points: readonly ImportPoint[]) => points.map(positionKey).join(' ')

function byFolder<T extends { folder: number }>(items: readonly T[]): Map<number, T[]> {
  const folders = new Map<number, T[]>()
  for (const item of items) {
    const known = folders.get(item.folder)
    if (known) known.push(item)
    else folders.set(item.folder, [item])
  }
  return folders
}
