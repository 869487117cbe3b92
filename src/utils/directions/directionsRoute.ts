/** One stretch of a route up to the next manoeuvre. */
export interface DirectionsStep {
  geometry: { coordinates: [lon: number, lat: number][] }
  maneuver?: { instruction?: string; type?: string }
}

/** A route as the service gives it; only these fields are used. */
export interface DirectionsRoute {
  legs: { steps: DirectionsStep[]; annotation?: { maxspeed?: { speed?: number }[] } }[]
}

type Fields = Partial<Record<string, unknown>>
const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null
const listOf = (value: unknown): Fields[] => (Array.isArray(value) ? value.filter(isRecord) : [])

const isPosition = (value: unknown): value is [number, number] =>
  Array.isArray(value) && Number.isFinite(value[0]) && Math.abs(value[1] as number) <= 90

function readStep({ geometry, maneuver }: Fields): DirectionsStep {
  const coordinates = isRecord(geometry) && Array.isArray(geometry.coordinates) ? geometry.coordinates : []
  const { instruction, type } = isRecord(maneuver) ? maneuver : {}
  return {
    geometry: { coordinates: coordinates.filter(isPosition) },
    maneuver: {
      instruction: typeof instruction === 'string' ? instruction : undefined,
      type: typeof type === 'string' ? type : undefined,
    },
  }
}

/** The known fields of a route. Undefined for what is none. */
export function readRoute(given: unknown): DirectionsRoute | undefined {
  if (!isRecord(given) || !Array.isArray(given.legs)) return undefined
  const legs = listOf(given.legs).map(({ steps, annotation }) => ({
    steps: listOf(steps).map(readStep),
    annotation: {
      maxspeed: listOf(isRecord(annotation) ? annotation.maxspeed : undefined).map(({ speed }) => ({
        speed: typeof speed === 'number' && Number.isFinite(speed) ? speed : undefined,
      })),
    },
  }))
  return { legs }
}

/** The highest speed limit on the way, or 0. */
export function extractMaxSpeed(route: DirectionsRoute | null | undefined): number {
  const limits = route?.legs[0]?.annotation?.maxspeed ?? []
  return Math.max(0, ...limits.map(({ speed }) => speed ?? 0))
}
