/** The zoom whose tiles hold the ground at some 5 m a pixel. */
export const DEM_ZOOM = 14
export const DEM_TILE_SIZE = 512

/** Beyond it the map's grid has no rows. */
const MAX_LATITUDE = 85.05112878

export interface DemTileImage {
  width: number
  height: number
  /** Red, green, blue and alpha of each pixel, exactly as stored; rows from top to bottom. */
  data: Uint8ClampedArray | Uint8Array
}

export interface TilePixel {
  z: number
  x: number
  y: number
  /** Place within the tile, from 0 to below its size. */
  px: number
  py: number
}

export function lonLatToTilePixel(
  lon: number,
  lat: number,
  zoom = DEM_ZOOM,
  tileSize = DEM_TILE_SIZE,
): TilePixel {
  const tiles = 2 ** zoom
  const phi = (Math.max(-MAX_LATITUDE, Math.min(MAX_LATITUDE, lat)) * Math.PI) / 180
  const column = ((lon + 180) / 360) * tiles
  const row = ((1 - Math.log(Math.tan(phi) + 1 / Math.cos(phi)) / Math.PI) / 2) * tiles
  const x = Math.floor(column)
  const y = Math.floor(row)
  return { z: zoom, x, y, px: (column - x) * tileSize, py: (row - y) * tileSize }
}

/** Metres that the colours of a pixel stand for. */
export function decodeElevation(red: number, green: number, blue: number): number {
  return -10000 + (red * 65536 + green * 256 + blue) * 0.1
}

/** A place beyond the edge has the height of the edge. */
function pixelElevation({ width, height, data }: DemTileImage, x: number, y: number): number {
  const column = Math.max(0, Math.min(width - 1, x))
  const row = Math.max(0, Math.min(height - 1, y))
  const at = (row * width + column) * 4
  return decodeElevation(data[at]!, data[at + 1]!, data[at + 2]!)
}

/** Height between four pixels. */
export function bilinearSampleElevation(tile: DemTileImage, px: number, py: number): number {
  const x = Math.floor(px)
  const y = Math.floor(py)
  const right = px - x
  const down = py - y
  const along = (row: number) =>
    pixelElevation(tile, x, row) * (1 - right) + pixelElevation(tile, x + 1, row) * right
  return along(y) * (1 - down) + along(y + 1) * down
}
