/*
 * Draws zones from a bundled GeoJSON file as a coloured fill with an outline, for as long as the
 * view asks for them. The data is loaded on first demand into a ref shared by all maps. Drawing is
 * triggered both by a new base style and by the switch, because either the style or the data may
 * be ready first.
 */
import type { FeatureCollection } from 'geojson'
import type { ExpressionSpecification } from 'maplibre-gl'
import { shallowRef, watch } from 'vue'
import type { MapContext } from '../context'

/** By the zones' property "tipo_apps", from the most to the least restricted. */
export const ZONE_COLOURS = {
  'Tipo A': '#d32f2f',
  'Tipo B': '#f57c00',
  'Tipo C': '#fbc02d',
  'Tipo D': '#7cb342',
}

/**
 * A zone whose type is missing or not in the table gets no colour from the lookup and falls back
 * to grey.
 */
const COLOUR: ExpressionSpecification = [
  'coalesce',
  ['get', ['to-string', ['get', 'tipo_apps']], ['literal', ZONE_COLOURS]],
  '#9e9e9e',
]

/** Read once a page. */
export const zones = shallowRef<FeatureCollection>()

async function loadZones(): Promise<void> {
  if (zones.value) return
  try {
    const answer = await fetch('/geodata/apps_zones_pt.geojson')
    if (!answer.ok) throw new Error(String(answer.status))
    zones.value = (await answer.json()) as FeatureCollection
  } catch (error) {
    // The ref stays empty after a failure, so the next time the zones are switched on the file is
    // asked for again.
    console.error('[restricted-zones] failed to load APPS GeoJSON:', error)
  }
}

/** The protected areas of Portugal in which rallies need a permit. */
export function restrictedZones(context: MapContext): void {
  const { map, store } = context
  const { view } = store.state

  function update(): void {
    // Layers go before their source, since the renderer does not remove a source that a layer
    // still uses.
    for (const id of ['restrictedZonesLine', 'restrictedZonesFill']) if (map.getLayer(id)) map.removeLayer(id)
    if (map.getSource('restrictedZonesSource')) map.removeSource('restrictedZonesSource')
    if (!view.showRestrictedZones || !zones.value) return
    const source = 'restrictedZonesSource'
    context.addSource(source, { type: 'geojson', data: zones.value, attribution: 'APPS © AGIF/SGIFR' })
    context.addLayer({
      id: 'restrictedZonesFill',
      type: 'fill',
      source,
      paint: { 'fill-color': COLOUR, 'fill-opacity': 0.25 },
    })
    context.addLayer({
      id: 'restrictedZonesLine',
      type: 'line',
      source,
      paint: { 'line-color': COLOUR, 'line-opacity': 0.7, 'line-width': 1 },
    })
  }

  context.onStyle(update)
  watch(
    () => view.showRestrictedZones,
    async (isShown) => {
      if (isShown) await loadZones()
      // The switch is read afresh in the update, so zones turned off during the load stay off.
      // Without a style, the next style load draws them.
      if (context.hasStyle) update()
    },
    { immediate: true },
  )
}
