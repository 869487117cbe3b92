/*
 * Lists the tag names once, so that the type of a way's tags takes its keys from them.
 */
import type { Position } from '@/utils/route/track/greatCircle'

export const TAGS = [
  'highway',
  'surface',
  'tracktype',
  'smoothness',
  'name',
  'ref',
  'junction',
  'bridge',
  'tunnel',
  'layer',
  'oneway',
] as const

/** A way of OpenStreetMap. */
export interface OSMRoad {
  id: number
  tags: Partial<Record<(typeof TAGS)[number], string>>
  geometry: Position[]
}
