/**
 * What belongs to an installation and not to the program: service addresses, keys and the maker's
 * names. Each may be empty; the feature that needs it is then off. The core fills them from the
 * installation's file and the environment, a page receives them with its bridge.
 */
export const NO_SETTINGS = {
  /** Base address of the maker's API server. */
  VL_API_SERVER: '',
  /** Client key sent as `x-api-key` to the maker's services. */
  VL_API_KEY: '',
  /** Base address of the maker's cloud functions. */
  VL_FUNCTIONS_SERVER: '',
  VL_COPYRIGHT: '',
  /** Mark written into native roadbook files and PDFs. */
  VL_PROVENANCE: '',
  VL_MAKER_NAME: '',
  /** Host of the program's web site, such as "www.velmora.example". */
  VL_WEB_SITE: '',
  VL_SUPPORT_EMAIL: '',
  /** Address that a new QR code leads to. */
  VL_DEFAULT_QR_URL: '',
  /** Address of the safety plan viewer, ending in "/". */
  VL_SAFETY_PLAN_VIEWER: '',
  /** Pages on the web that the menu leads to. */
  VL_GUIDE_CROSS_COUNTRY: '',
  VL_GUIDE_ROAD_RALLY: '',
  VL_GUIDE_TSD: '',
  VL_GPS_RECORDER_INFO: '',
  VL_TILE_PROVIDERS_INFO: '',
  VL_VIDEO_TUTORIALS: '',
  VL_FORUM: '',
  VL_PRIVACY_POLICY: '',
  VL_UPDATE_FEED: '',
  /** Public Ed25519 key (DER, base64) whose owner signs the updates; no other is installed. */
  VL_UPDATE_KEY: '',
  /** Address that takes usage events, and the account there that they count for. */
  VL_ANALYTICS_SERVER: '',
  VL_ANALYTICS_ID: '',
  VL_ANALYTICS_SECRET: '',
  VL_MAPBOX_SERVER: '',
  VL_MAPBOX_ACCESS_TOKEN: '',
  /** Style addresses of the satellite map and of the street map. */
  VL_MAP_STYLE_SATELLITE: '',
  /** The satellite map with roads drawn over it. */
  VL_MAP_STYLE_SATELLITE_ROADS: '',
  VL_MAP_STYLE_STREETS: '',
  /** Styles of the pictures that drafted tulips are read from, as account and name: "studio/streets". */
  VL_CROP_STYLE_SATELLITE: '',
  VL_CROP_STYLE_STREETS: '',
  VL_SATELLITE_TILE_SERVER: '',
  /** Servers of the public map tiles among the map sources, without a path. */
  VL_TILES_GOOGLE: '',
  VL_TILES_IGN_FRANCE: '',
  VL_TILES_OSM_FRANCE: '',
  VL_TILES_IGN_SPAIN: '',
  VL_TILES_ESTONIA: '',
  VL_TILES_OPENTOPOMAP: '',
  VL_TILES_CYCLOSM: '',
  VL_TILES_OPENSTREETMAP: '',
  VL_TILES_ESRI: '',
  VL_TILES_USGS: '',
  /** Web maps that the safety plan links to, each up to the "?" of its address. */
  VL_GOOGLE_MAPS: '',
  VL_APPLE_MAPS: '',
  /** Server of the public pins that KMZ files name, without a path. */
  VL_KML_PINS: '',
  /** Address that opens a chat with the number that follows it. */
  VL_WHATSAPP_CHAT: '',
  VL_STREET_LEVEL_SERVER: '',
  VL_STREET_LEVEL_TOKEN: '',
  /** Server of the script that shows panoramas, without a path, and the key that it asks for. */
  VL_STREET_VIEW_SERVER: '',
  VL_STREET_VIEW_KEY: '',
  /** Server of OpenStreetMap's road data; one with a path of its own is asked there. */
  VL_OVERPASS_SERVER: '',
  /**
   * Address of tiles with the height of the ground, such as "https://dem.example/{z}/{x}/{y}.png"; without one
   * they come from the Mapbox server.
   */
  VL_ELEVATION_TILE_SERVER: '',
}

export type Settings = typeof NO_SETTINGS

/** The settings in force. Read them when they are needed, not while a module loads. */
export const settings: Settings = { ...NO_SETTINGS }

/** Takes the known settings out of records such as a parsed file or the environment; later ones win. */
export function applySettings(...sources: unknown[]): void {
  for (const source of sources) {
    if (typeof source !== 'object' || source === null) continue
    const given = source as Partial<Record<string, unknown>>
    for (const name of Object.keys(settings) as (keyof Settings)[]) {
      const value = given[name]
      if (typeof value === 'string') settings[name] = value
    }
  }
}

// A page's bridge stands before its first module loads.
applySettings((globalThis as { platformAPI?: { app?: { settings?: unknown } } }).platformAPI?.app?.settings)
