import { hasTerrain } from '@/configs/terrainServer'
import { sleep } from '@/utils/data/sleep'
import {
  interpolateMissingElevations,
  samplePointsForElevation,
  type GroundPoint,
} from '@/utils/elevation/missingElevations'
import {
  bilinearSampleElevation,
  DEM_ZOOM,
  lonLatToTilePixel,
  type DemTileImage,
} from '@/utils/elevation/terrainTile'
import { loadTile } from './terrainTiles'

/** Points looked up together, and the pause after them in milliseconds. */
const BATCH_SIZE = 50
const REQUEST_DELAY = 100
/** However long a route is, this many of its places are asked for. */
const DEFAULT_MAX_ELEVATION_POINTS = 150

/** Height of the ground in metres; null where it cannot be found. */
export async function getElevation(lon: number, lat: number): Promise<number | null> {
  const tile = await loadTile(lonLatToTilePixel(lon, lat))
  return tile && heightIn(tile, { lon, lat })
}

function heightIn(tile: DemTileImage, { lon, lat }: Pick<GroundPoint, 'lat' | 'lon'>): number {
  const { px, py } = lonLatToTilePixel(lon, lat, DEM_ZOOM, tile.width)
  return bilinearSampleElevation(tile, px, py)
}

/**
 * Gives the points that lack an elevation the height of the ground. Tiles are fetched for a limited number
 * of places; each serves all points in it, and what lies between them is interpolated. What cannot be
 * found stays null. Answers how many points lie in tiles that were found.
 */
export async function enrichWaypointsWithElevation(
  points: GroundPoint[],
  onProgress?: (completed: number, total: number) => void,
  maxPoints = DEFAULT_MAX_ELEVATION_POINTS,
): Promise<number> {
  if (!hasTerrain()) return 0
  const samples = samplePointsForElevation(points, maxPoints)
  const missing = missingByTile(points)
  let found = 0
  for (let start = 0; start < samples.length; start += BATCH_SIZE) {
    if (start > 0) await sleep(REQUEST_DELAY)
    const batch = samples.slice(start, start + BATCH_SIZE).map(async (index) => {
      const key = tileOf(points[index]!)
      const tile = await loadTile(lonLatToTilePixel(points[index]!.lon, points[index]!.lat))
      const inTile = (tile && missing.get(key)) ?? []
      for (const i of inTile) points[i]!.ele = heightIn(tile!, points[i]!)
      missing.delete(key)
      found += inTile.length
    })
    await Promise.all(batch)
    onProgress?.(start + batch.length, samples.length)
  }
  if (found > 0) interpolateMissingElevations(points)
  return found
}

/** The same with all elevations looked up anew. */
export async function reElevateWaypoints(
  points: GroundPoint[],
  onProgress?: (completed: number, total: number) => void,
): Promise<number> {
  if (hasTerrain()) for (const point of points) point.ele = null
  return enrichWaypointsWithElevation(points, onProgress)
}

function tileOf({ lon, lat }: GroundPoint): number {
  const { x, y } = lonLatToTilePixel(lon, lat)
  return y * 2 ** DEM_ZOOM + x
}

function missingByTile(points: readonly GroundPoint[]): Map<number, number[]> {
  const tiles = new Map<number, number[]>()
  points.forEach((point, index) => {
    if (point.ele != null) return
    const key = tileOf(point)
    const inTile = tiles.get(key)
    if (inTile) inTile.push(index)
    else tiles.set(key, [index])
  })
  return tiles
}
