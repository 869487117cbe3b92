/*
 * Builds the submenu that chooses the base map from fixed sources, tile services and the user's
 * own layers. An item's id doubles as the choice: the click sends it as menuId, and the item whose
 * id equals preferredMapSource is ticked.
 */
import type { MapSourceRequest } from '@/api/channels'
import { settings } from '@/configs/settings'
import { tileAddress, tileServices, type TileService } from '@/configs/tileServices'
import type { CustomTileLayer } from '@/types/map'
import { commit, send, separator, viewToggle, webPage, type MenuEntry } from './entry'

/** A ticked choice among all sources of the base map. */
const source = (id: string, name: string, request: Omit<MapSourceRequest, 'menuId'>): MenuEntry => ({
  id,
  name,
  checked: ({ view }) => view.preferredMapSource === id,
  click: send('set-map-source', { ...request, menuId: id }),
})

/**
 * A maxzoom of undefined or 0 is left out of the request, as spreading a falsy value adds nothing.
 * A service whose server setting is empty stays listed but is disabled.
 */
const ofService = (service: TileService): MenuEntry => {
  const { id, name, server, maxzoom } = service
  const url = tileAddress(service)
  return {
    ...source(id, name, { source: 'custom-tile', name, url, tms: false, ...(maxzoom && { maxzoom }) }),
    enabled: () => settings[server] !== '',
  }
}

/**
 * A layer that doesn't state tms gets false. Its own id becomes the item's id, so it must differ
 * from those of the other sources.
 */
const ofLayer = ({ id, name, url, tms = false }: CustomTileLayer): MenuEntry =>
  source(id, name, { source: 'custom-tile', name, url, tms, saveAndRebuildMenu: true })

function ownMaps(layers: CustomTileLayer[]): MenuEntry[] {
  const add: MenuEntry = {
    id: 'map-src-custom-add',
    label: 'Add Custom Map Tile URL...',
    click: commit('showCustomTileUrlPane'),
  }
  // Without layers there is nothing to remove, so the separator and the submenu for removal are
  // left out.
  if (!layers.length) return [add]
  const remove: MenuEntry = {
    id: 'map-src-remove-custom',
    label: 'Remove Custom Map...',
    submenu: layers.map(({ id, name }) => ({ name, click: send('remove-custom-tile-layer', id) })),
  }
  return [...layers.map(ofLayer), separator, add, remove]
}

/**
 * Where the installation has no restricted zones, tidy drops the last item and then the separator
 * that would end the list.
 */
export const mapSourceMenu = (layers: CustomTileLayer[], hasRestrictedZones: boolean): MenuEntry => ({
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
    {
      ...viewToggle('map-restricted-zones', 'Show Restricted Zones (Portugal)', 'showRestrictedZones'),
      visible: hasRestrictedZones ? undefined : false,
    },
  ],
})
