/** All that the page and the frame of the panorama say to each other. Angles are in degrees. */

export interface Place {
  lat: number
  lng: number
}

export type ToPanorama =
  | { kind: 'open'; server: string; key: string; place: Place; heading: number }
  /** Shows this place if there are pictures of it. */
  | { kind: 'follow'; place: Place; heading: number }
  /** Shows this place, pictures or not. */
  | { kind: 'go'; place: Place }

export type FromPanorama =
  /** The frame stands and can be told what to open. */
  | { kind: 'ready' }
  /** Whether there are pictures of the place that was asked for last. */
  | { kind: 'coverage'; isCovered: boolean }
  | { kind: 'turned'; heading: number }
  | ({ kind: 'moved' } & Place)
  | { kind: 'pointer'; isPressed: boolean }
  /** The service does not come, or refuses the key. */
  | { kind: 'failed' }

const isAngle = (value: unknown, most: number): value is number =>
  typeof value === 'number' && Math.abs(value) <= most

/** A message as far as it can be one: a script from the network runs beside its sender. */
export function readMessage(data: unknown): FromPanorama | undefined {
  const { kind, ...said } = (typeof data === 'object' && data ? data : {}) as Record<string, unknown>
  switch (kind) {
    case 'ready':
    case 'failed':
      return { kind }
    case 'coverage':
      return { kind, isCovered: said.isCovered === true }
    case 'pointer':
      return { kind, isPressed: said.isPressed === true }
    case 'turned':
      return isAngle(said.heading, 360) ? { kind, heading: said.heading } : undefined
    case 'moved':
      return isAngle(said.lat, 90) && isAngle(said.lng, 180)
        ? { kind, lat: said.lat, lng: said.lng }
        : undefined
    default:
      return undefined
  }
}
