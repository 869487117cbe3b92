interface Position {
  lat: number
  lon: number
}

function sameNumber(a: number, b: number, decimals: number): boolean {
  // Writing numbers out is slow; most points differ by more than one unit of the last decimal.
  if (Math.abs(a - b) > 10 ** -decimals) return false
  return Number(a.toFixed(decimals)) === Number(b.toFixed(decimals))
}

/** Whether two points are at one place when their coordinates are written with so many decimals. */
export function hasSameCoords(a: Position, b: Position, decimals = 7): boolean {
  return sameNumber(a.lat, b.lat, decimals) && sameNumber(a.lon, b.lon, decimals)
}
