/** Degrees clockwise from north, from 0 up to 360. */
export const normalizeBearing = (degrees: number): number => ((degrees % 360) + 360) % 360

/** The smaller angle between two bearings, 0 to 180. */
export function angularDiff(a: number, b: number): number {
  const difference = Math.abs(normalizeBearing(a) - normalizeBearing(b))
  return Math.min(difference, 360 - difference)
}

/** The bearing of a point seen from the junction, on a drawing with north up. */
export const bearingOf = ({ x, y }: { x: number; y: number }): number =>
  normalizeBearing((Math.atan2(x, -y) * 180) / Math.PI)

/** One unit along a bearing, on a drawing with north up. */
export function directionOf(bearing: number): { x: number; y: number } {
  const angle = (bearing * Math.PI) / 180
  return { x: Math.sin(angle), y: -Math.cos(angle) }
}
