/*
 * Feeds the map's two preview sources with the drawing in progress. Pointer moves set `cursor`,
 * which `points` adds to the corners held in the store's view, and both the filled area and the
 * line are built from that one list. An area uses both sources, a tape only the line.
 */
import type { Feature } from 'geojson'
import { shallowRef } from 'vue'
import type { MapContext } from '@/components/map/context'
import { nearestPlaceAt } from '@/components/map/ground'
import { followSmallSource } from '@/components/map/route/smallSource'
import { tapeVariantSpec, zoneKindSpec } from '@/model/safety/vocabularies'
import type { LatLng } from '@/model/types'
import { positionOf, stripAlpha } from '@/utils/safetyPlan/mapFeatures'
import { GEO_SAFETY_SOURCES } from './safetyLayers'

/** Shows the area or tape that is being drawn, up to the pointer. */
export function drawPreview(context: MapContext): void {
  const { map, store } = context
  const { view } = store.state
  const cursor = shallowRef<LatLng>()
  map.on('mousemove', ({ point }) => {
    // Ordinary pointer moves end here, so no place is looked up before the first corner is set.
    if (!view.geoSafetyDrawingVertices.length) return
    const { lat, lng } = nearestPlaceAt(map, point)
    cursor.value = { lat, lng }
  })

  const points = () => {
    const { geoSafetyDrawingVertices: corners, geoSafetyDrawingMode: mode } = view
    if (!corners.length || !['polygon', 'tapeline'].includes(mode)) return []
    return [...corners, ...(cursor.value ? [cursor.value] : [])].map(positionOf)
  }
  const isArea = () => view.geoSafetyDrawingMode === 'polygon'

  followSmallSource(context, GEO_SAFETY_SOURCES.previewPolygon, (): Feature[] => {
    const ring = points()
    // Two corners and the pointer make the first area.
    if (!isArea() || ring.length < 3) return []
    const { fill, stroke } = zoneKindSpec(view.geoSafetyCurrentZoneKind)
    const properties = { fillColor: stripAlpha(fill), strokeColor: stroke }
    // GeoJSON wants a closed ring, so the first position comes again at the end: three positions
    // become four.
    return [
      { type: 'Feature', properties, geometry: { type: 'Polygon', coordinates: [[...ring, ring[0]!]] } },
    ]
  })
  followSmallSource(context, GEO_SAFETY_SOURCES.previewLine, (): Feature[] => {
    const coordinates = points()
    if (coordinates.length < 2) return []
    const tape = tapeVariantSpec(view.geoSafetyCurrentTapeVariant)
    // An area's outline carries no `variant`, so the dash expression of the line layer falls back
    // to the first tape variant, while opacity 0 hides the line beneath.
    const properties = isArea()
      ? { color: zoneKindSpec(view.geoSafetyCurrentZoneKind).stroke, underOpacity: 0, width: 3 }
      : { color: tape.color, underColor: tape.secondaryColor, underOpacity: 1, width: 7, variant: tape.id }
    return [{ type: 'Feature', properties, geometry: { type: 'LineString', coordinates } }]
  })
}
