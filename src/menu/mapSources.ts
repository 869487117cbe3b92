import type { MapSourceRequest } from '@/api/channels'
import { settings, type Settings } from '@/configs/settings'
import type { CustomTileLayer } from '@/types/map'
import { commit, send, separator, viewToggle, webPage, type MenuEntry } from './entry'

/** A ticked choice among all sources of the base map. */
const source = (id: string, name: string, request: Omit<MapSourceRequest, 'menuId'>): MenuEntry => ({
  id,
  name,
  checked: ({ view }) => view.preferredMapSource === id,
  click: send('set-map-source', { ...request, menuId: id }),
})

interface TileService {
  id: string
  name: string
  server: keyof Settings
  path: string
  maxzoom?: number
}

const ignFrance = (layer: string, type: string) =>
  `/wmts?SERVICE=WMTS&REQUEST=GetTile&VERSION=1.0.0&LAYER=${layer}&STYLE=normal&FORMAT=image%2F${type}&TILEMATRIXSET=PM&TILEMATRIX={z}&TILECOL={x}&TILEROW={y}`

const estonia = (id: string, title: string, layer: string): TileService => ({
  id: `map-src-maaamet-${id}`,
  name: `Estonia (Maa-amet) — ${title}`,
  server: 'VL_TILES_ESTONIA',
  path: `/tm/wmts/1.0.0/${layer}`,
  maxzoom: 18,
})

const tileServices: TileService[] = [
  {
    id: 'map-src-google-terrain',
    name: 'Google Terrain',
    server: 'VL_TILES_GOOGLE',
    path: '/vt/lyrs=p&hl=en&x={x}&y={y}&z={z}',
  },
  {
    id: 'map-src-google-streets',
    name: 'Google Streets',
    server: 'VL_TILES_GOOGLE',
    path: '/vt/lyrs=m&hl=en&x={x}&y={y}&z={z}',
  },
  {
    id: 'map-src-ign-topo',
    name: 'IGN France — Topographic',
    server: 'VL_TILES_IGN_FRANCE',
    path: ignFrance('GEOGRAPHICALGRIDSYSTEMS.PLANIGNV2', 'png'),
  },
  {
    id: 'map-src-ign-sat',
    name: 'IGN France — Satellite',
    server: 'VL_TILES_IGN_FRANCE',
    path: ignFrance('ORTHOIMAGERY.ORTHOPHOTOS', 'jpeg'),
  },
  {
    id: 'map-src-osm-france',
    name: 'OSM France',
    server: 'VL_TILES_OSM_FRANCE',
    path: '/osmfr/{z}/{x}/{y}.png',
  },
  {
    id: 'map-src-ign-spain',
    name: 'IGN Spain — Topographic',
    server: 'VL_TILES_IGN_SPAIN',
    path: '/wmts/mapa-raster?SERVICE=WMTS&REQUEST=GetTile&VERSION=1.0.0&LAYER=MTN&STYLE=default&TILEMATRIXSET=GoogleMapsCompatible&TILEMATRIX={z}&TILEROW={y}&TILECOL={x}&FORMAT=image/jpeg',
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
  },
  {
    id: 'map-src-cyclosm',
    name: 'CyclOSM (Road Surfaces)',
    server: 'VL_TILES_CYCLOSM',
    path: '/cyclosm/{z}/{x}/{y}.png',
  },
  {
    id: 'map-src-openstreetmap',
    name: 'OpenStreetMap',
    server: 'VL_TILES_OPENSTREETMAP',
    path: '/{z}/{x}/{y}.png',
  },
  {
    id: 'map-src-esri-img',
    name: 'ESRI World Imagery',
    server: 'VL_TILES_ESRI',
    path: '/ArcGIS/rest/services/World_Imagery/MapServer/tile/{z}/{y}/{x}',
  },
  {
    id: 'map-src-esri-topo',
    name: 'ESRI World Topo',
    server: 'VL_TILES_ESRI',
    path: '/ArcGIS/rest/services/World_Topo_Map/MapServer/tile/{z}/{y}/{x}',
  },
  {
    id: 'map-src-usgs-topo',
    name: 'USGS Topo (USA)',
    server: 'VL_TILES_USGS',
    path: '/arcgis/rest/services/USGSTopo/MapServer/tile/{z}/{y}/{x}',
  },
]

const ofService = ({ id, name, server, path, maxzoom }: TileService): MenuEntry => ({
  ...source(id, name, {
    source: 'custom-tile',
    name,
    url: settings[server] + path,
    tms: false,
    ...(maxzoom && { maxzoom }),
  }),
  enabled: () => settings[server] !== '',
})

const ofLayer = ({ id, name, url, tms = false }: CustomTileLayer): MenuEntry =>
  source(id, name, { source: 'custom-tile', name, url, tms, saveAndRebuildMenu: true })

function ownMaps(layers: CustomTileLayer[]): MenuEntry[] {
  const add: MenuEntry = {
    id: 'map-src-custom-add',
    label: 'Add Custom Map Tile URL...',
    needs: 'ownMaps',
    click: commit('showCustomTileUrlPane'),
  }
  if (!layers.length) return [add]
  const remove: MenuEntry = {
    id: 'map-src-remove-custom',
    label: 'Remove Custom Map...',
    submenu: layers.map(({ id, name }) => ({ name, click: send('remove-custom-tile-layer', id) })),
  }
  return [...layers.map(ofLayer), separator, add, remove]
}

export const mapSourceMenu = (layers: CustomTileLayer[]): MenuEntry => ({
  id: 'map-source',
  label: 'Map Source',
  submenu: [
    source('map-src-google-sat', 'Google Satellite', { source: 'google-satellite-roads' }),
    source('map-src-mapbox-sat', 'Mapbox Satellite', { source: 'mapbox-satellite-roads' }),
    source('map-src-mapbox-streets', 'Mapbox Streets', { source: 'mapbox-streets' }),
    ...tileServices.map(ofService),
    { id: 'map-src-custom-submenu', label: 'My Custom Maps', submenu: ownMaps(layers) },
    { id: 'map-src-info-link', ...webPage('Custom Map Info ↗', settings.VL_TILE_PROVIDERS_INFO) },
    separator,
    viewToggle('map-restricted-zones', 'Show Restricted Zones (Portugal)', 'showRestrictedZones'),
  ],
})
