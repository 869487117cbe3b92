import { VectorTile } from '@mapbox/vector-tile'
import { gunzipSync } from 'fflate'
import { PbfReader } from 'pbf'
import type { Point } from '@/model/elements'
import type { Position } from '@/utils/route/track/greatCircle'

const LINE = 2

/** Lines of the tiles' road layer that are no roads. */
const NON_ROAD_CLASSES = ['major_rail', 'minor_rail', 'service_rail', 'aerialway', 'ferry']

/** What a tile says of a road. */
export interface TileRoadProperties {
  class: string
  /** Its number, or else its name. */
  name?: string
  surface?: string
  /** "bridge", "tunnel" or "ford". */
  structure?: string
  layer?: number
  isOneWay?: boolean
}

export interface TileRoad {
  properties: TileRoadProperties
  /** From the tile's north-west corner; 1 is its side. */
  line: Point[]
}

const textOf = (value: unknown): string | undefined =>
  typeof value === 'string' && value ? value : undefined

/** Which part of a stretch lies between 0 and 1, as shares of it; `from` is its start and `by` how far it goes. */
function within(from: number, by: number): [enters: number, leaves: number] {
  if (!by) return from >= 0 && from <= 1 ? [0, 1] : [1, 0]
  const [a, b] = [-from / by, (1 - from) / by]
  return [Math.max(0, Math.min(a, b)), Math.min(1, Math.max(a, b))]
}

/** The parts of a line inside its tile. Tiles overlap, and a road of two that lie side by side would be two roads. */
function insideTile(line: readonly Point[]): Point[][] {
  const parts: Point[][] = []
  let isInside = false
  for (let i = 1; i < line.length; i++) {
    const [from, to] = [line[i - 1]!, line[i]!]
    const by = { x: to.x - from.x, y: to.y - from.y }
    const [across, down] = [within(from.x, by.x), within(from.y, by.y)]
    const [enters, leaves] = [Math.max(across[0], down[0]), Math.min(across[1], down[1])]
    const at = (share: number) => ({ x: from.x + share * by.x, y: from.y + share * by.y })
    if (enters < leaves) {
      if (!isInside || enters > 0) parts.push([at(enters)])
      parts.at(-1)!.push(leaves < 1 ? at(leaves) : to)
    }
    isInside = enters < leaves && leaves === 1
  }
  return parts
}

/**
 * The roads of a vector tile, zipped or not. Streets that look the same come as one feature of many
 * lines; each line is a road of its own. Throws for what is no tile.
 */
export function readTileRoads(bytes: Uint8Array): TileRoad[] {
  const isZipped = bytes[0] === 0x1f && bytes[1] === 0x8b
  const layer = new VectorTile(new PbfReader(isZipped ? gunzipSync(bytes) : bytes)).layers.road
  const roads: TileRoad[] = []
  for (let i = 0; i < (layer?.length ?? 0); i++) {
    const feature = layer!.feature(i)
    const { class: roadClass, type, ref, name, surface, structure, layer: level, oneway } = feature.properties
    const properties: TileRoadProperties = {
      class: textOf(roadClass) ?? textOf(type) ?? 'unknown',
      name: textOf(ref) ?? textOf(name),
      surface: textOf(surface),
      structure: textOf(structure),
      layer: Number(level) || 0,
      isOneWay: oneway === true || oneway === 'true' || oneway === 1,
    }
    if (feature.type !== LINE || NON_ROAD_CLASSES.includes(properties.class.toLowerCase())) continue
    for (const points of feature.loadGeometry()) {
      const line = points.map(({ x, y }) => ({ x: x / feature.extent, y: y / feature.extent }))
      roads.push(...insideTile(line).map((part) => ({ properties, line: part })))
    }
  }
  return roads
}

/** A road of a vector tile. */
export interface MapboxRoadFeature extends TileRoadProperties {
  geometry: Position[]
}
