import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { TextElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { haversineDistance } from '../route/trackDistance/haversineDistance'
import type { DirectionsRoute } from './directionsRoute'

/** Metres of clear road beside an entry: its tulip takes its directions from points farther away. */
const MIN_DISTANCE = 25

type Place = Pick<Waypoint, 'lat' | 'lon'>

const isNear = (a: Place, b: Place): boolean =>
  haversineDistance({ lat: a.lat, lng: a.lon }, { lat: b.lat, lng: b.lon }) <= MIN_DISTANCE

const instructionText = (text: string): TextElement => ({
  type: 'Text',
  eId: crypto.randomUUID(),
  text,
  x: 92,
  y: 55,
  width: 150,
})

/** Each point of the way behind its start, with the instruction for whoever turns there. */
function turnsOf(way: DirectionsRoute): { lon: number; lat: number; instruction?: string }[] {
  const steps = way.legs[0]?.steps ?? []
  const points = steps.flatMap(({ geometry: { coordinates }, maneuver }, step) => {
    const from = step === 0 ? 1 : 0
    // The next step begins where this one ends.
    const to = step === steps.length - 1 ? coordinates.length : coordinates.length - 1
    return coordinates.slice(from, Math.max(from, to)).map(([lon, lat], index) => ({
      lon,
      lat,
      instruction: from + index === 0 && maneuver?.type !== 'arrive' ? maneuver?.instruction : undefined,
    }))
  })
  // The last step stands still.
  return points.filter(({ lon, lat, instruction }, index) => {
    const before = points[index - 1]
    return instruction || before?.lon !== lon || before.lat !== lat
  })
}

/**
 * The points of a way that goes on from the end of a route, an entry at each manoeuvre. `withTexts` writes its
 * instruction into the notes.
 */
export function pointsOfWay(
  way: DirectionsRoute,
  route: readonly Waypoint[],
  withTexts: boolean,
): Waypoint[] {
  const points = turnsOf(way).map(({ lon, lat, instruction }) => {
    const point = { ...getEmptyWaypoint(), lon, lat, show: Boolean(instruction) }
    if (instruction && withTexts) point.notes = { elements: [instructionText(instruction)] }
    return point
  })
  const lastEntry = route.findLast(({ show }) => show)
  const entries = [...(lastEntry ? [lastEntry] : []), ...points.filter(({ show }) => show)].map((entry) => ({
    entry,
    index: points.findIndex(({ lon, lat }) => lon === entry.lon && lat === entry.lat),
  }))
  return points.filter(
    (point, position) =>
      point.show ||
      !entries.some(({ entry, index }) => index >= 0 && index < position && isNear(entry, point)),
  )
}

/** The same for a way that goes into the middle of a route: track points only, none near an entry. */
export function trackPointsOfWay(way: DirectionsRoute, route: readonly Waypoint[]): Waypoint[] {
  const entries = route.filter(({ show }) => show)
  return turnsOf(way)
    .map(({ lon, lat }) => ({ ...getEmptyWaypoint(), lon, lat }))
    .filter((point) => !entries.some((entry) => isNear(entry, point)))
}
