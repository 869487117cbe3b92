import type { Polygon } from 'geojson'
import type { Waypoint } from '@/model/types'
import { placeOf } from './place'
import { ROADBOOK_EARTH_RADIUS_KM } from '../route/track/greatCircle'

const STEPS = 36
const DEGREES = 180 / Math.PI

/** A circle on the ground, its radius in metres. */
export function circle(lon: number, lat: number, radius: number): Polygon {
  const arc = radius / (ROADBOOK_EARTH_RADIUS_KM * 1000)
  const sinLat = Math.sin(lat / DEGREES)
  const cosLat = Math.cos(lat / DEGREES)
  const ring = Array.from({ length: STEPS }, (_, step) => {
    const bearing = (-2 * Math.PI * step) / STEPS
    const sin = sinLat * Math.cos(arc) + cosLat * Math.sin(arc) * Math.cos(bearing)
    const east = Math.atan2(Math.sin(bearing) * Math.sin(arc) * cosLat, Math.cos(arc) - sinLat * sin)
    return [lon + east * DEGREES, Math.asin(sin) * DEGREES]
  })
  return { type: 'Polygon', coordinates: [[...ring, ring[0]!]] }
}

interface Ring {
  circle: Polygon
  color: string
}

/** Larger than any control, and small enough to be drawn. */
const LARGEST_RADIUS = 100_000

/** Metres; 0 for none, and for what a broken file has in its place. */
const radiusOf = (value: unknown): number => {
  const radius = Number(value)
  return radius > 0 && radius <= LARGEST_RADIUS ? radius : 0
}

/** Where a control opens on the crew's device, and within what it counts as passed. */
export function validationCircles(waypoint: Waypoint): { outer?: Ring; inner?: Ring } {
  const { options, map_color: color = 'transparent' } = waypoint.waypointIcon ?? {}
  const open = radiusOf(options?.open)
  const clear = radiusOf(options?.clear)
  const ring = (radius: number, color: string) => ({
    circle: circle(...placeOf(waypoint), radius),
    color,
  })
  return {
    ...(open && { outer: ring(open, color) }),
    // The outer ring carries the outline where there are both.
    ...(clear && { inner: ring(clear, open ? 'transparent' : color) }),
  }
}
