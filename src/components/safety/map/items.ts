import type { Position } from 'geojson'
import { computed, shallowRef, watch, type ShallowRef } from 'vue'
import type { MapContext } from '@/components/map/context'
import { followSmallSource } from '@/components/map/route/smallSource'
import { t } from '@/configs/i18nPage'
import { allPlacedItems, type PlacedItem } from '@/model/safety/items'
import { hitItem, type ScreenPoint } from '@/utils/safetyPlan/hitItems'
import { filterItems, safetyFeatures, type FeatureKind } from '@/utils/safetyPlan/mapFeatures'
import { safetyImages } from './images'
import { drawPreview } from './preview'
import { GEO_SAFETY_LAYERS, GEO_SAFETY_SOURCES, HIDDEN_IN_PICTURES } from './safetyLayers'

/** Half the side of the square in which a click looks for items: a thin line can be hit too. */
const HIT_TOLERANCE_PX = 6

export interface DrawnItems {
  /** The item that is being dragged, which the map leaves out meanwhile. */
  lifted: ShallowRef<string | undefined>
  /** The uppermost item around a point of the map, in pixels. */
  itemNear(point: ScreenPoint): string | undefined
  /** The uppermost item of these kinds exactly there. */
  itemAt(point: ScreenPoint, kinds?: readonly FeatureKind[]): string | undefined
}

/** Draws the safety plan's items, and marks the selected one. */
export function drawItems(context: MapContext): DrawnItems {
  const { map, store, fields } = context
  const { view, roadbook } = store.state
  const lifted: DrawnItems['lifted'] = shallowRef()

  const placed = computed<PlacedItem[]>(() => {
    void roadbook.revisions.route
    return view.geoSafetyModeActive ? allPlacedItems(roadbook.roadbook) : []
  })
  const visible = computed(() => {
    // Pictures for print show everything but the marks of the screen.
    if (fields.isCapturing) return placed.value
    const { geoSafetyVisibleCategories: categories, geoSafetySearchQuery: search } = view
    return view.geoSafetyLayerVisible ? filterItems(placed.value, { categories, search }) : []
  })
  const features = computed(() =>
    safetyFeatures(visible.value, t).filter(({ properties }) => properties.eId !== lifted.value),
  )

  safetyImages(context)
  for (const kind of ['icon', 'polygon', 'tapeline', 'label'] satisfies FeatureKind[])
    followSmallSource(context, GEO_SAFETY_SOURCES[kind], () =>
      features.value.filter(({ properties }) => properties.itemType === kind),
    )
  followSmallSource(context, GEO_SAFETY_SOURCES.selection, () =>
    features.value.filter(({ properties }) => properties.eId === view.geoSafetySelectedItemId).slice(0, 1),
  )

  drawPreview(context)

  const hideMarks = () => {
    for (const id of HIDDEN_IN_PICTURES)
      if (map.getLayer(id)) map.setLayoutProperty(id, 'visibility', fields.isCapturing ? 'none' : 'visible')
  }
  context.onStyle(() => {
    for (const layer of GEO_SAFETY_LAYERS) context.addLayer(layer)
    hideMarks()
  })
  watch(() => fields.isCapturing, hideMarks, { flush: 'sync' })

  const project = ([lng, lat]: Position) => map.project([lng!, lat!])
  return {
    lifted,
    itemNear: (point) => hitItem(features.value, point, project, { tolerance: HIT_TOLERANCE_PX }),
    itemAt: (point, kinds) => hitItem(features.value, point, project, { kinds }),
  }
}
