import { VectorTile } from '@mapbox/vector-tile'
import { gunzipSync } from 'fflate'
import { PbfReader } from 'pbf'
import type { Position } from './northUp'

const LINE = 2

/** Lines of the tiles' road layer that are no roads. */
const NON_ROAD_CLASSES = ['major_rail', 'minor_rail', 'service_rail', 'aerialway', 'ferry']

/** What a tile says of a road. */
export interface TileRoadProperties {
  class: string
  surface?: string
  /** "bridge", "tunnel" or "ford". */
  structure?: string
  layer?: number
  isOneWay?: boolean
}

export interface TileRoad {
  properties: TileRoadProperties
  /** From the tile's north-west corner; 1 is its side. */
  line: { x: number; y: number }[]
}

const textOf = (value: unknown): string | undefined =>
  typeof value === 'string' && value ? value : undefined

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
    const { class: roadClass, type, surface, structure, layer: level, oneway } = feature.properties
    const properties: TileRoadProperties = {
      class: textOf(roadClass) ?? textOf(type) ?? 'unknown',
      surface: textOf(surface),
      structure: textOf(structure),
      layer: Number(level) || 0,
      isOneWay: oneway === true || oneway === 'true' || oneway === 1,
    }
    if (feature.type !== LINE || NON_ROAD_CLASSES.includes(properties.class.toLowerCase())) continue
    for (const points of feature.loadGeometry())
      roads.push({
        properties,
        line: points.map(({ x, y }) => ({ x: x / feature.extent, y: y / feature.extent })),
      })
  }
  return roads
}

/** A road of a vector tile. */
export interface MapboxRoadFeature extends TileRoadProperties {
  geometry: Position[]
}
