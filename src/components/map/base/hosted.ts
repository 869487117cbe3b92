/*
 * Picks a style address from the view and the settings, fetches its JSON and passes it through a
 * chain of rewrites before it is handed on. A missing address, a failed request or a timeout
 * rejects the whole call, whereas missing Google imagery costs only a warning and leaves the
 * fetched imagery in place.
 */
import { settings } from '@/configs/settings'
import type { ViewState } from '@/stores/view/types'
import {
  resolveHostedAddress,
  withLabelsIn,
  withOtherImagery,
  withoutUnknownParts,
  withRoadsUntil,
  type HostedStyle,
} from '@/utils/map/hostedStyle'
import { FONT_FACES, SKY } from './plainStyle'

const PATIENCE_MS = 15_000
const GOOGLE_SATELLITE_MAX_ZOOM = 20
const GOOGLE_TILES = '/vt/lyrs=s&hl=en&x={x}&y={y}&z={z}&s=Ga'

export const styleHost = () => ({
  server: settings.VL_MAPBOX_SERVER.replace(/\/$/, ''),
  token: settings.VL_MAPBOX_ACCESS_TOKEN,
})

function styleAddress({ mapSatellite, showDigitalRoads }: ViewState): string {
  if (!mapSatellite) return settings.VL_MAP_STYLE_STREETS
  // An empty roads style falls through to the plain satellite one, so asking for roads cannot by
  // itself leave the address empty.
  return (showDigitalRoads && settings.VL_MAP_STYLE_SATELLITE_ROADS) || settings.VL_MAP_STYLE_SATELLITE
}

/** Whether the installation has what it takes to ask for the chosen satellite or street map. */
export function isHostedStyleSetUp(view: ViewState): boolean {
  const address = styleAddress(view)
  const { server, token } = styleHost()
  // Only a "mapbox:" address needs server and token; an https address passes with both empty.
  return address !== '' && (!address.startsWith('mapbox:') || (server !== '' && token !== ''))
}

async function fetchStyle(view: ViewState): Promise<HostedStyle> {
  if (!isHostedStyleSetUp(view)) throw new Error('the installation names no style, or no token for it')
  // The signal also covers reading the body below, so the 15 seconds bound the whole exchange.
  const signal = AbortSignal.timeout(PATIENCE_MS)
  const answer = await fetch(resolveHostedAddress(styleAddress(view), styleHost()), { signal })
  if (!answer.ok) throw new Error(`the answer was ${answer.status}`)
  return (await answer.json()) as HostedStyle
}

function withGoogleImagery(style: HostedStyle): HostedStyle {
  const server = settings.VL_SATELLITE_TILE_SERVER.replace(/\/$/, '')
  try {
    // Thrown inside the try so that a missing server takes the same fallback as a failed rewrite.
    if (!server) throw new Error('the installation names no server')
    return withOtherImagery(style, server + GOOGLE_TILES, GOOGLE_SATELLITE_MAX_ZOOM, '© Google')
  } catch (error) {
    console.warn('[map] Google imagery unavailable; falling back to Mapbox satellite', error)
    return style
  }
}

/** The chosen satellite or street map of the maker's account, fit for this renderer. Rejects where it does not come. */
export async function hostedStyle(view: ViewState): Promise<HostedStyle> {
  let style = await fetchStyle(view)
  if (view.mapSatellite && view.mapSatelliteGoogle) style = withGoogleImagery(style)
  if (view.showDigitalRoads) style = withRoadsUntil(style, view.showDigitalRoadsOnFullZoom)
  style = withoutUnknownParts(withLabelsIn(style, view.mapAndRoadBookLanguage))
  // The spread comes first, so these two replace any font faces or sky of the fetched style.
  return { ...style, 'font-faces': FONT_FACES, sky: SKY }
}
