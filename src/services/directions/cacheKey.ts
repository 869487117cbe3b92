/** Names a leg for all caches: its ends to a metre, and the direction in which it starts. */
export function buildCacheKey(
  fromLng: number,
  fromLat: number,
  toLng: number,
  toLat: number,
  bearing?: number | null,
): string {
  const start = hasBearing(bearing) ? bearing.toFixed(0) : 'none'
  const [lng, lat, lastLng, lastLat] = [fromLng, fromLat, toLng, toLat].map((degrees) => degrees.toFixed(5))
  return `${lng},${lat}-${lastLng},${lastLat}-${start}`
}

/** A point without a way on has the heading -1. */
export const hasBearing = (bearing: number | null | undefined): bearing is number =>
  typeof bearing === 'number' && bearing >= 0

/** Keeps keys apart whose signs become the same in a file's name. */
function hash(key: string): string {
  let sum = 5381
  for (let i = 0; i < key.length; i++) sum = Math.imul(sum, 33) ^ key.charCodeAt(i)
  return (sum >>> 0).toString(36)
}

/** The middle part of the name of a leg's file. */
export const keyToFilename = (key: string): string =>
  `${key.replace(/[^A-Za-z0-9]/g, '_').slice(0, 48)}_${hash(key)}`
