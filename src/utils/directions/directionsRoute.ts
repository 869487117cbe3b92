import { KM_PER_MILE } from '@/constants'
import { fieldsOf, listOf, numberOf, recordsOf, textOf, type Fields } from '@/utils/data/unknownFields'

/** One stretch of a route up to the next manoeuvre. */
export interface DirectionsStep {
  geometry: { coordinates: [lon: number, lat: number][] }
  maneuver?: { instruction?: string; type?: string }
}

/** In the unit of the road's signs, "km/h" or "mph"; without a speed where none is known. */
interface SpeedLimit {
  speed?: number
  unit?: string
}

/** A route as the service gives it; only these fields are used. */
export interface DirectionsRoute {
  legs: { steps: DirectionsStep[]; annotation?: { maxspeed?: SpeedLimit[] } }[]
}

const isPosition = (value: unknown): value is [number, number] =>
  Array.isArray(value) && Number.isFinite(value[0]) && Math.abs(value[1] as number) <= 90

function readStep({ geometry, maneuver }: Fields): DirectionsStep {
  const { instruction, type } = fieldsOf(maneuver)
  return {
    geometry: { coordinates: listOf(fieldsOf(geometry).coordinates).filter(isPosition) },
    maneuver: { instruction: textOf(instruction) ?? undefined, type: textOf(type) ?? undefined },
  }
}

/** The known fields of a route. Undefined for what is none. */
export function readRoute(given: unknown): DirectionsRoute | undefined {
  const { legs } = fieldsOf(given)
  if (!Array.isArray(legs)) return undefined
  return {
    legs: recordsOf(legs).map(({ steps, annotation }) => ({
      steps: recordsOf(steps).map(readStep),
      annotation: {
        maxspeed: recordsOf(fieldsOf(annotation).maxspeed).map(({ speed, unit }) => ({
          speed: numberOf(speed) ?? undefined,
          unit: textOf(unit) ?? undefined,
        })),
      },
    })),
  }
}

/** The highest speed limit on the way, in km/h, or 0. */
export function extractMaxSpeed(route: DirectionsRoute | null | undefined): number {
  const limits = route?.legs[0]?.annotation?.maxspeed ?? []
  return Math.max(0, ...limits.map(({ speed = 0, unit }) => (unit === 'mph' ? speed * KM_PER_MILE : speed)))
}
