import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { TextElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { withNeighbour } from '../route/track/roadHeadings'
import { withExit } from './roundabout'
import { haversineDistance } from '../route/trackDistance/haversineDistance'
import type { DirectionsRoute } from './directionsRoute'

/** Metres around an entry in which a way into the middle of a route puts no points. */
const MIN_DISTANCE = 25

type Place = Pick<Waypoint, 'lat' | 'lon'>

const isNear = (a: Place, b: Place): boolean =>
  haversineDistance({ lat: a.lat, lng: a.lon }, { lat: b.lat, lng: b.lon }) <= MIN_DISTANCE

const trackPointAt = ({ lat, lon }: Place): Waypoint => ({ ...getEmptyWaypoint(), lat, lon })

const instructionText = (text: string): TextElement => ({
  type: 'Text',
  eId: crypto.randomUUID(),
  text,
  x: 92,
  y: 55,
  width: 150,
})

interface Turn {
  lon: number
  lat: number
  instruction?: string
  isRoundabout?: boolean
}

/** Each point of the way behind its start, with the instruction for whoever turns there. */
function turnsOf(way: DirectionsRoute): Turn[] {
  const steps = way.legs[0]?.steps ?? []
  const points = steps.flatMap(({ geometry: { coordinates }, maneuver }, step) => {
    const from = step === 0 ? 1 : 0
    // The next step begins where this one ends.
    const to = step === steps.length - 1 ? coordinates.length : coordinates.length - 1
    return coordinates.slice(from, Math.max(from, to)).map(([lon, lat], index) => ({
      lon,
      lat,
      instruction: from + index === 0 && maneuver?.type !== 'arrive' ? maneuver?.instruction : undefined,
      isRoundabout: from + index === 0 && /^(roundabout|rotary)/.test(maneuver?.type ?? ''),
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
export function pointsOfWay(way: DirectionsRoute, withTexts: boolean): Waypoint[] {
  const roads: { points: Waypoint[]; isRoundabout?: boolean }[] = [{ points: [] }]
  for (const { instruction, isRoundabout, ...place } of turnsOf(way)) {
    const point = { ...trackPointAt(place), show: Boolean(instruction) }
    if (instruction && withTexts) point.notes = { elements: [instructionText(instruction)] }
    if (instruction) roads.push({ points: [], isRoundabout })
    roads.at(-1)!.points.push(point)
  }
  return roads.flatMap(({ points, isRoundabout }, index) => {
    const next = roads[index + 1]?.points[0]
    const road = next ? [...points, next] : points
    if (!index || road.length < 2) return points
    const led = (isRoundabout && withExit(road, trackPointAt)) || withNeighbour(road, trackPointAt)
    return next ? led.slice(0, -1) : led
  })
}

/** The same for a way that goes into the middle of a route: track points only, none near an entry. */
export function trackPointsOfWay(way: DirectionsRoute, route: readonly Waypoint[]): Waypoint[] {
  const entries = route.filter(({ show }) => show)
  return turnsOf(way)
    .map(trackPointAt)
    .filter((point) => !entries.some((entry) => isNear(entry, point)))
}
