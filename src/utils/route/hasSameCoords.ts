import type { Position } from './track/greatCircle'

function sameNumber(a: number, b: number, decimals: number): boolean {
  // Writing numbers out is slow; most points differ by more than one unit of the last decimal.
  if (Math.abs(a - b) > 10 ** -decimals) return false
  return Number(a.toFixed(decimals)) === Number(b.toFixed(decimals))
}

/** Whether two points are at one place when their coordinates are written with so many decimals. */
export function hasSameCoords(a: Position, b: Position, decimals = 7): boolean {
  return sameNumber(a.lat, b.lat, decimals) && sameNumber(a.lon, b.lon, decimals)
}

/** Significant digits: a click on the map gives a point's place back a little off. */
const CLICKED_DIGITS = 7
const clicked = (degrees: number): string => Number(degrees).toPrecision(CLICKED_DIGITS)

/** @public The first waypoint at the place of a point that was clicked on the track. */
export function waypointForTrackpoint<P extends Position>(
  waypoints: readonly P[],
  point: Position,
): P | undefined {
  const [lat, lon] = [clicked(point.lat), clicked(point.lon)]
  return waypoints.find((waypoint) => clicked(waypoint.lat) === lat && clicked(waypoint.lon) === lon)
}
