/*
 * Lists public map tile services and builds the addresses of their tiles. A record doesn't hold a
 * whole address: it names the setting that has the server and gives the rest as a template, and
 * `tileAddress` joins the two with {z}, {x} and {y} still to be filled in. `standIns` picks from
 * the same list, by id, the services that may replace a base map. Both read the settings at the
 * time of the call, while the list itself is made once, when the module loads.
 */
import { settings, type Settings } from './settings'

/** A public service of map tiles that anyone may ask without a key. */
export interface TileService {
  /** Of its menu item. */
  id: string
  name: string
  server: keyof Settings
  /**
   * Joined to the server as it stands, so it brings the slash between them. The order of {x} and
   * {y} differs between services: some put the row before the column.
   */
  path: string
  /** Deepest zoom that it has. */
  maxzoom?: number
  /** As its makers want to be named. */
  attribution: string
}

/**
 * `type` is the second half of the image type: `png` gives `FORMAT=image%2Fpng`. The column takes
 * x and the row y.
 */
const ignFrance = (layer: string, type: string) =>
  `/wmts?SERVICE=WMTS&REQUEST=GetTile&VERSION=1.0.0&LAYER=${layer}&STYLE=normal&FORMAT=image%2F${type}&TILEMATRIXSET=PM&TILEMATRIX={z}&TILECOL={x}&TILEROW={y}`

/**
 * `layer` carries the tile's place as well: for `map` the path becomes
 * `/tm/wmts/1.0.0/kaart/default/GMC/{z}/{y}/{x}.png`, with y before x.
 */
const estonia = (id: string, title: string, layer: string): TileService => ({
  id: `map-src-maaamet-${id}`,
  name: `Estonia (Maa-amet) — ${title}`,
  server: 'VL_TILES_ESTONIA',
  path: `/tm/wmts/1.0.0/${layer}`,
  maxzoom: 18,
  attribution: '© Maa- ja Ruumiamet',
})

/** In the menu's order. */
export const tileServices: TileService[] = [
  {
    id: 'map-src-google-terrain',
    name: 'Google Terrain',
    server: 'VL_TILES_GOOGLE',
    path: '/vt/lyrs=p&hl=en&x={x}&y={y}&z={z}',
    attribution: '© Google',
  },
  {
    id: 'map-src-google-streets',
    name: 'Google Streets',
    server: 'VL_TILES_GOOGLE',
    path: '/vt/lyrs=m&hl=en&x={x}&y={y}&z={z}',
    attribution: '© Google',
  },
  {
    id: 'map-src-ign-topo',
    name: 'IGN France — Topographic',
    server: 'VL_TILES_IGN_FRANCE',
    path: ignFrance('GEOGRAPHICALGRIDSYSTEMS.PLANIGNV2', 'png'),
    maxzoom: 19,
    attribution: '© IGN-F/Géoportail',
  },
  {
    id: 'map-src-ign-sat',
    name: 'IGN France — Satellite',
    server: 'VL_TILES_IGN_FRANCE',
    path: ignFrance('ORTHOIMAGERY.ORTHOPHOTOS', 'jpeg'),
    maxzoom: 19,
    attribution: '© IGN-F/Géoportail',
  },
  {
    id: 'map-src-osm-france',
    name: 'OSM France',
    server: 'VL_TILES_OSM_FRANCE',
    path: '/osmfr/{z}/{x}/{y}.png',
    attribution: '© OpenStreetMap France, © OpenStreetMap contributors',
  },
  {
    id: 'map-src-ign-spain',
    name: 'IGN Spain — Topographic',
    server: 'VL_TILES_IGN_SPAIN',
    path: '/wmts/mapa-raster?SERVICE=WMTS&REQUEST=GetTile&VERSION=1.0.0&LAYER=MTN&STYLE=default&TILEMATRIXSET=GoogleMapsCompatible&TILEMATRIX={z}&TILEROW={y}&TILECOL={x}&FORMAT=image/jpeg',
    attribution: '© Instituto Geográfico Nacional de España',
  },
  estonia('map', 'Map', 'kaart/default/GMC/{z}/{y}/{x}.png'),
  estonia('hybrid', 'Hybrid', 'hybriid/default/GMC/{z}/{y}/{x}.png'),
  estonia('grey', 'Grey Map', 'hallkaart/default/GMC/{z}/{y}/{x}.png'),
  estonia('ortho', 'Orthophoto', 'foto/default/GMC/{z}/{y}/{x}.jpg'),
  {
    id: 'map-src-opentopomap',
    name: 'OpenTopoMap',
    server: 'VL_TILES_OPENTOPOMAP',
    path: '/{z}/{x}/{y}.png',
    maxzoom: 17,
    attribution: '© OpenStreetMap contributors, SRTM | © OpenTopoMap (CC-BY-SA)',
  },
  {
    id: 'map-src-cyclosm',
    name: 'CyclOSM (Road Surfaces)',
    server: 'VL_TILES_CYCLOSM',
    path: '/cyclosm/{z}/{x}/{y}.png',
    attribution: '© CyclOSM, © OpenStreetMap contributors',
  },
  {
    id: 'map-src-openstreetmap',
    name: 'OpenStreetMap',
    server: 'VL_TILES_OPENSTREETMAP',
    path: '/{z}/{x}/{y}.png',
    maxzoom: 19,
    attribution: '© OpenStreetMap contributors',
  },
  {
    id: 'map-src-esri-img',
    name: 'ESRI World Imagery',
    server: 'VL_TILES_ESRI',
    path: '/ArcGIS/rest/services/World_Imagery/MapServer/tile/{z}/{y}/{x}',
    attribution: '© Esri, Maxar, Earthstar Geographics, and the GIS User Community',
  },
  {
    id: 'map-src-esri-topo',
    name: 'ESRI World Topo',
    server: 'VL_TILES_ESRI',
    path: '/ArcGIS/rest/services/World_Topo_Map/MapServer/tile/{z}/{y}/{x}',
    attribution: '© Esri and its data providers',
  },
  {
    id: 'map-src-usgs-topo',
    name: 'USGS Topo (USA)',
    server: 'VL_TILES_USGS',
    path: '/arcgis/rest/services/USGSTopo/MapServer/tile/{z}/{y}/{x}',
    maxzoom: 16,
    attribution: 'USGS The National Map',
  },
]

/** Shown in the place of a base map that does not come: the first that answers. */
const STAND_INS = [
  'map-src-openstreetmap',
  'map-src-opentopomap',
  'map-src-cyclosm',
  'map-src-ign-topo',
  'map-src-esri-topo',
  'map-src-usgs-topo',
]

/**
 * The order is that of `STAND_INS`, not of the menu. Each id there must also be in `tileServices`:
 * for one that is renamed in only one of the two, `find` gives undefined and the filter throws on
 * it.
 */
export const standIns = (): TileService[] =>
  STAND_INS.map((id) => tileServices.find((service) => service.id === id)!).filter(
    ({ server }) => settings[server] !== '',
  )

/**
 * For OpenStreetMap, the value of `VL_TILES_OPENSTREETMAP` followed by `/{z}/{x}/{y}.png`. With an
 * empty server only the path is left.
 */
export const tileAddress = ({ server, path }: TileService): string => settings[server] + path
