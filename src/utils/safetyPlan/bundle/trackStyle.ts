import type { Waypoint } from '@/model/types'

/** First and last point of a stretch. */
type Stretch = [first: number, last: number]

/** The stretches of a track that are drawn in another colour. */
export interface TrackStyle {
  stage: Stretch[]
  speedZone: Stretch[]
  neutral: Stretch[]
}

/** A stretch ends at the first point without its colour: that is where the colour changes. */
function stretches(points: readonly Waypoint[], has: (point: Waypoint) => boolean): Stretch[] {
  const found: Stretch[] = []
  let first = -1
  points.forEach((point, index) => {
    const isOn = has(point)
    if (isOn && first < 0) first = index
    if (first < 0 || (isOn && index < points.length - 1)) return
    found.push([first, index])
    first = -1
  })
  return found
}

/** Nothing where the whole track has one colour. */
export function trackStyleOf(points: readonly Waypoint[]): TrackStyle | undefined {
  const style = {
    stage: stretches(points, ({ t_baseColor }) => t_baseColor === 'red'),
    speedZone: stretches(points, ({ t_orangeActive }) => t_orangeActive === true),
    neutral: stretches(points, ({ t_yellowActive }) => t_yellowActive === true),
  }
  return Object.values(style).some(({ length }) => length) ? style : undefined
}
