/** Public tile services by the end of their host names. Every other host stays unnamed. */
const PUBLIC_TILE_SERVICES: [suffix: string, name: string][] = [
  ['tile.openstreetmap.org', 'openstreetmap'],
  ['tile.openstreetmap.fr', 'openstreetmap-france'],
  ['tile.opentopomap.org', 'opentopomap'],
  ['tile.thunderforest.com', 'thunderforest'],
  ['api.maptiler.com', 'maptiler'],
  ['tiles.stadiamaps.com', 'stadia'],
  ['api.mapbox.com', 'mapbox'],
  ['google.com', 'google'],
  ['googleapis.com', 'google'],
  ['tiles.virtualearth.net', 'bing'],
  ['arcgisonline.com', 'esri'],
  ['basemap.nationalmap.gov', 'usgs'],
  ['data.geopf.fr', 'ign-france'],
  ['wxs.ign.fr', 'ign-france'],
  ['ign.es', 'ign-spain'],
  ['maaamet.ee', 'maa-amet'],
  ['wmts.geo.admin.ch', 'swisstopo'],
  ['cache.kartverket.no', 'kartverket'],
  ['basemap.at', 'basemap-austria'],
  ['mapy.cz', 'mapy-czechia'],
  ['strava.com', 'strava'],
  ['tiles.maps.eox.at', 'eox'],
  ['hereapi.com', 'here'],
  ['tianditu.gov.cn', 'tianditu'],
  ['api.tiles.openaip.net', 'openaip'],
  ['tiles.openseamap.org', 'openseamap'],
  ['caltopo.com', 'caltopo'],
  ['tile.waymarkedtrails.org', 'waymarkedtrails'],
]

/** The name of the public service that an address template leads to, or "other". */
export function mapHostOf(template: unknown): string {
  // The template may be of any type, so everything but text is answered before it is parsed.
  if (typeof template !== 'string') return 'other'
  let host: string
  try {
    host = new URL(template.replace(/\{[^}]*\}/g, '0')).hostname.toLowerCase()
  } catch {
    // The URL constructor throws on text that is no absolute address, such as a bare path.
    return 'other'
  }
  // The dot keeps whole name parts together: "mt0.google.com" matches "google.com", but
  // "notgoogle.com" does not.
  const service = PUBLIC_TILE_SERVICES.find(([suffix]) => host === suffix || host.endsWith(`.${suffix}`))
  return service?.[1] ?? 'other'
}
