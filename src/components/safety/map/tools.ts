import { onScopeDispose, watch } from 'vue'
import type { MapContext } from '@/components/map/context'
import type { MapPointerEvent } from '@/components/map/pointer'
import {
  createSafetyIcon,
  createSafetyLabel,
  createSafetyPolygon,
  createSafetyTapeLine,
  findGeoSafetyItem,
} from '@/model/safety/items'
import { findSafetyIconById } from '@/model/safety/safetyIcons'
import type { GeoSafetyItem } from '@/model/safety/types'
import { zoneKindSpec } from '@/model/safety/vocabularies'
import type { LatLng } from '@/model/types'
import { isKeyTaken } from '@/utils/keyTarget'
import type { DrawnItems } from './items'
import type { PlannerPopup } from './popup'

export interface SafetyTools {
  /** Selects an item, or none; with its popup unless it is to be left alone. */
  select(eId: string | null, withPopup?: boolean): void
  placeIcon(iconId: string, at: LatLng): GeoSafetyItem
  /** Places an icon, or else the armed one, where the GPS receiver is; null without a valid fix. */
  placeAtCurrentFix(iconId?: string): GeoSafetyItem | null
  /** Answers the new item's id; nothing for a blank text. */
  placeLabel(at: LatLng, text: string, owner: string): string | undefined
  /** Finishes the area or tape that is being drawn; false while it has too few corners. */
  completeDrawing(): boolean
  cancelDrawingOrDeselect(): void
  deleteItem(eId: string): boolean
}

/** Degrees; the two clicks of a double click are one corner. */
const SAME_PLACE = 1e-7

const withoutRepeats = (corners: readonly LatLng[]): LatLng[] =>
  corners.reduce<LatLng[]>((kept, corner) => {
    const last = kept.at(-1)
    const isSame =
      last && Math.abs(last.lat - corner.lat) < SAME_PLACE && Math.abs(last.lng - corner.lng) < SAME_PLACE
    if (!isSame) kept.push({ lat: corner.lat, lng: corner.lng })
    return kept
  }, [])

/** What the organiser does on the map while the planner is open. */
export function safetyTools(
  context: MapContext,
  items: DrawnItems,
  show: (popup: PlannerPopup | undefined) => void,
): SafetyTools {
  const { store, pointer } = context
  const { view, roadbook } = store.state
  const find = (eId: string) => findGeoSafetyItem(roadbook.roadbook, eId)

  function select(eId: string | null, withPopup = true): void {
    store.commit('setGeoSafetySelectedItemId', eId)
    if (!eId) show(undefined)
    else if (withPopup) show({ kind: 'item', eId })
  }

  const selectedOwner = () => roadbook.roadbook.waypoints[roadbook.selectedWptId]?.t_uuid ?? ''

  /** A new item belongs to the selected waypoint, else to the stage, and stays there. */
  function commitNewItem<Item extends GeoSafetyItem>(item: Item, owner = selectedOwner()): Item {
    if (owner) store.commit('addGeoSafetyItemToWaypoint', { waypointId: owner, item })
    else store.commit('addStageGeoSafetyItem', { item })
    select(item.eId, false)
    return item
  }

  const placeIcon = (iconId: string, at: LatLng) =>
    commitNewItem(createSafetyIcon(iconId, at, findSafetyIconById(iconId)?.audience))

  function placeAtCurrentFix(iconId = view.geoSafetyCurrentIconId ?? undefined): GeoSafetyItem | null {
    const { fix } = store.state.gps
    return fix?.valid && iconId ? placeIcon(iconId, { lat: fix.lat, lng: fix.lon }) : null
  }

  const placeLabel = ({ lat, lng }: LatLng, text: string, owner: string) =>
    text.trim() ? commitNewItem(createSafetyLabel(lat, lng, text.trim()), owner).eId : undefined

  function completeDrawing(): boolean {
    const corners = withoutRepeats(view.geoSafetyDrawingVertices)
    const isArea = view.geoSafetyDrawingMode === 'polygon'
    if (!isArea && view.geoSafetyDrawingMode !== 'tapeline') return false
    if (corners.length < (isArea ? 3 : 2)) return false
    const kind = zoneKindSpec(view.geoSafetyCurrentZoneKind)
    const item = isArea
      ? createSafetyPolygon(corners, kind.category, { kind: kind.id, strokeWidth: 3 })
      : createSafetyTapeLine(corners, view.geoSafetyCurrentTapeVariant)
    // The tool stays armed for the next one.
    store.commit('clearGeoSafetyDrawingVertices')
    commitNewItem(item)
    return true
  }

  /** While something is drawn, an undo takes back its last corner. */
  const takeBackCorner = () => store.commit('removeLastGeoSafetyDrawingVertex')
  watch(
    () => view.geoSafetyDrawingVertices.length > 0,
    (isDrawing) => {
      const { awaited } = roadbook.commandHistory
      if (isDrawing) awaited.add(takeBackCorner)
      else awaited.delete(takeBackCorner)
    },
    { flush: 'sync' },
  )

  function cancelDrawingOrDeselect(): void {
    if (view.geoSafetyDrawingVertices.length || view.geoSafetyDrawingMode !== 'none') {
      store.commit('setGeoSafetyDrawingMode', 'none')
      show(undefined)
    } else if (view.geoSafetySelectedItemId) select(null)
  }

  function deleteItem(eId: string): boolean {
    const found = find(eId)
    if (!found) return false
    const { waypointIndex } = found
    if (waypointIndex < 0) store.commit('deleteStageGeoSafetyItem', { itemId: eId })
    else store.commit('deleteGeoSafetyItemFromWaypoint', { waypointId: waypointIndex, itemId: eId })
    select(null)
    return true
  }

  /** True when the click was meant for the safety plan. */
  function handleClick({ lngLat: { lat, lng }, point }: MapPointerEvent): boolean {
    const at = { lat, lng }
    const { geoSafetyDrawingMode: mode, geoSafetyCurrentIconId: iconId } = view
    if (mode === 'polygon' || mode === 'tapeline') {
      // What was drawn before is done: Backspace after a wrong corner would delete it.
      store.commit('setGeoSafetySelectedItemId', null)
      store.commit('addGeoSafetyDrawingVertex', at)
      return true
    }
    if (mode === 'icon' && iconId) {
      placeIcon(iconId, at)
      return true
    }
    if (mode === 'label') {
      const label = items.itemAt(point, ['label'])
      if (label) select(label)
      else show({ kind: 'label', at, owner: selectedOwner() })
      return true
    }
    const hit = items.itemNear(point)
    if (!hit && !view.geoSafetySelectedItemId) return false
    select(hit ?? null)
    return true
  }

  pointer.on('click', 'safety', (event) => view.geoSafetyModeActive && handleClick(event))
  pointer.on('contextmenu', 'safety', (event) => {
    if (!view.geoSafetyModeActive) return false
    event.preventDefault()
    show({ kind: 'distances', at: { lat: event.lngLat.lat, lng: event.lngLat.lng } })
    handleClick(event)
    return true
  })
  pointer.on('dblclick', 'safety', (event) => {
    if (!view.geoSafetyModeActive) return false
    event.preventDefault()
    completeDrawing()
    return true
  })

  const keys: Partial<Record<string, (event: KeyboardEvent) => void>> = {
    Escape(event) {
      cancelDrawingOrDeselect()
      event.preventDefault()
    },
    Enter: (event) => completeDrawing() && event.preventDefault(),
    Delete: deleteSelected,
    Backspace: deleteSelected,
  }
  /** Never reaches the roadbook: these keys would delete a waypoint there. */
  function deleteSelected(event: KeyboardEvent): void {
    const eId = view.geoSafetySelectedItemId
    if (eId) deleteItem(eId)
    event.preventDefault()
    event.stopPropagation()
  }
  const onKeyDown = (event: KeyboardEvent) => {
    if (view.geoSafetyModeActive && !isKeyTaken(event)) keys[event.key]?.(event)
  }
  document.addEventListener('keydown', onKeyDown, true)
  onScopeDispose(() => document.removeEventListener('keydown', onKeyDown, true))

  return {
    select,
    placeIcon,
    placeAtCurrentFix,
    placeLabel,
    completeDrawing,
    cancelDrawingOrDeselect,
    deleteItem,
  }
}
