import { platform } from '@/api/platformAPI'
import { settings } from '@/configs/settings'
import type { Point } from '@/model/elements'
import { DiskCache } from '@/utils/files/diskCache'
import { requestBytes } from '@/utils/network/request'
import { ROADS_METERS, roadSources } from '@/utils/autoTulip/roadSources'
import { distanceToLine, northUpMeters } from '@/utils/autoTulip/roads/northUp'
import { readTileRoads, type MapboxRoadFeature, type TileRoad } from '@/utils/autoTulip/roads/tileRoads'
import { longitudeNear, type Position } from '@/utils/route/track/greatCircle'

const ZOOM = 16
const TILES_ACROSS = 2 ** ZOOM
const METERS_PER_DEGREE = 111_320

interface Tile {
  x: number
  y: number
}

const tiles = new DiskCache<TileRoad[]>({
  place: () => ({
    files: platform.fileSystem,
    folder: `${platform.app.getPathSync('userData')}/auto-tulip-tiles`,
  }),
  prefix: 'tile_',
  ending: '.mvt',
  decode: readTileRoads,
  maxAgeMs: 30 * 24 * 60 * 60 * 1000,
  maxBytes: 16 * 2 ** 20,
})

/** Tiles read in this page. */
const remembered = new Map<string, TileRoad[]>()

/** Column and row of the tile that holds a position. The columns go on around the earth. */
function tileOf({ lat, lon }: Position): Tile {
  const x = Math.floor(((lon + 180) / 360) * TILES_ACROSS)
  const angle = (lat * Math.PI) / 180
  const y = ((1 - Math.asinh(Math.tan(angle)) / Math.PI) / 2) * TILES_ACROSS
  return { x: ((x % TILES_ACROSS) + TILES_ACROSS) % TILES_ACROSS, y: Math.floor(y) }
}

/** The tiles around a position: one, two at an edge, four at a corner. */
export function tilesAround({ lat, lon }: Position, radiusMeters: number): Tile[] {
  const north = radiusMeters / METERS_PER_DEGREE
  const east = radiusMeters / Math.max(METERS_PER_DEGREE * Math.cos((lat * Math.PI) / 180), 1e-6)
  const corners = [north, -north].flatMap((up) =>
    [-east, east].map((right) => tileOf({ lat: lat + up, lon: lon + right })),
  )
  const distinct = new Map(corners.map((tile) => [`${tile.x}/${tile.y}`, tile]))
  return [...distinct.values()].filter(({ y }) => y >= 0 && y < TILES_ACROSS)
}

async function loadTile({ x, y }: Tile): Promise<TileRoad[]> {
  const key = `${ZOOM}/${x}/${y}`
  const known = remembered.get(key)
  if (known) return known
  const server = settings.VL_MAPBOX_SERVER.replace(/\/$/, '')
  const address = `${server}/v4/mapbox.mapbox-streets-v8/${key}.mvt?access_token=${settings.VL_MAPBOX_ACCESS_TOKEN}`
  const roads = await tiles.load(key, () => requestBytes(address))
  remembered.set(key, roads)
  return roads
}

/** A place of a tile as a position, with a longitude that stands beside the junction's. */
function positionIn(tile: Tile, { x, y }: Point, junction: Position): Position {
  const lon = ((tile.x + x) / TILES_ACROSS) * 360 - 180
  const lat = (Math.atan(Math.sinh(Math.PI * (1 - (2 * (tile.y + y)) / TILES_ACROSS))) * 180) / Math.PI
  return { lat, lon: longitudeNear(junction.lon, lon) }
}

/**
 * The roads that pass near a position. A tile that can't be had only leaves out its own roads; the answer fails
 * where none can be had.
 */
export async function queryRoadsAtPointViaMvtApi(
  junction: Position,
  radiusMeters = ROADS_METERS,
): Promise<MapboxRoadFeature[]> {
  if (!roadSources.vectorTiles()) return []
  const around = tilesAround(junction, radiusMeters)
  const answers = await Promise.allSettled(around.map(loadTile))
  const failure = answers.find((answer) => answer.status === 'rejected')
  if (failure && answers.every(({ status }) => status === 'rejected')) throw failure.reason

  return around.flatMap((tile, i) => {
    const answer = answers[i]!
    if (answer.status === 'rejected') return []
    return answer.value.flatMap(({ properties, line }) => {
      const geometry = line.map((place) => positionIn(tile, place, junction))
      const distance = distanceToLine(geometry.map((position) => northUpMeters(position, junction)))
      return distance <= radiusMeters ? [{ ...properties, geometry }] : []
    })
  })
}
