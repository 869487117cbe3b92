/*
 * Asks a Mapbox geocoding endpoint for places that match a typed text and turns its reply into
 * plain records. The reply is treated as unknown data: each field is checked before it is used, so
 * a malformed entry is dropped and the others remain. A failure ends in an empty list, so callers
 * need no error handling of their own.
 */
import { styleHost } from '../base/hosted'

export interface FoundPlace {
  name: string
  center: [lon: number, lat: number]
  /** West, south, east, north. */
  bounds?: [number, number, number, number]
}

const isPair = (value: unknown): value is [number, number] =>
  Array.isArray(value) && value.length === 2 && value.every(Number.isFinite)

const isBox = (value: unknown): value is [number, number, number, number] =>
  Array.isArray(value) && value.length === 4 && value.every(Number.isFinite)

/** The places that a service finds by a name, nearest first; none where it does not answer. */
export async function searchPlaces(
  text: string,
  near: { lng: number; lat: number },
  language: string,
): Promise<FoundPlace[]> {
  const { server, token } = styleHost()
  // Three decimals are enough to rank by nearness: 7.123456 is sent as 7.123, about a hundred
  // metres at most.
  const options = new URLSearchParams({
    access_token: token,
    proximity: `${near.lng.toFixed(3)},${near.lat.toFixed(3)}`,
    language,
  })
  const address = `${server}/geocoding/v5/mapbox.places/${encodeURIComponent(text.trim())}.json?${options}`
  try {
    const answer = await fetch(address, { signal: AbortSignal.timeout(8000) })
    const { features } = (await answer.json()) as { features?: unknown }
    if (!Array.isArray(features)) return []
    // An entry without a name or a proper center is left out; a bad bbox costs it just its bounds,
    // as spreading false adds nothing.
    return (features as { place_name?: unknown; center?: unknown; bbox?: unknown }[]).flatMap(
      ({ place_name: name, center, bbox }) =>
        typeof name === 'string' && isPair(center)
          ? [{ name, center, ...(isBox(bbox) && { bounds: bbox }) }]
          : [],
    )
  } catch {
    console.warn('[map] the search for places has no answer')
    return []
  }
}
