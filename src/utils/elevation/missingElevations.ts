/** A point of a route, or a copy of one; null is an elevation that nobody has looked up yet, 0 is sea level. */
export interface GroundPoint {
  lat: number
  lon: number
  ele: number | null
}

/** Positions of the points to be looked up: all that lack an elevation, or so many of them, spread evenly. */
export function samplePointsForElevation(
  points: readonly Pick<GroundPoint, 'ele'>[],
  maxPoints: number,
): number[] {
  const missing = points.flatMap(({ ele }, index) => (ele == null ? [index] : []))
  if (missing.length <= maxPoints) return missing
  const step = missing.length / maxPoints
  const chosen = Array.from({ length: maxPoints - 1 }, (_, i) => missing[Math.round(i * step)]!)
  return [...new Set([...chosen, missing.at(-1)!])]
}

/** Fills the gaps between known elevations with gentle slopes. What lies before the first or after the last stays. */
export function interpolateMissingElevations(points: Pick<GroundPoint, 'ele'>[]): void {
  let before = -1
  points.forEach(({ ele }, index) => {
    if (ele == null) return
    const from = points[before]?.ele
    if (from != null)
      for (let i = before + 1; i < index; i++)
        points[i]!.ele = cosineInterpolate(from, ele, (i - before) / (index - before))
    before = index
  })
}

function cosineInterpolate(from: number, to: number, ratio: number): number {
  const share = (1 - Math.cos(ratio * Math.PI)) / 2
  return from * (1 - share) + to * share
}
