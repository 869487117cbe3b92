import type { GeoSafetyItem } from '../../../model/safety/types'
import type { MutationTree } from '../../store'
import { changeWaypoint, findWaypoint } from '../changeWaypoint'
import type { RoadbookState, SafetyMutations } from '../types'

type Items = GeoSafetyItem[]

/** Position of the waypoint that a number names by position and a text by identity, or -1. */
export function findWaypointForSafety(state: RoadbookState, waypointId: number | string | undefined): number {
  if (typeof waypointId === 'string') return findWaypoint(state, waypointId)
  return waypointId !== undefined && state.roadbook.waypoints[waypointId] ? waypointId : -1
}

/** Where a safety item is kept: a waypoint's list, or the stage's at -1. */
interface ItemPlace {
  owner: number
  items: Items
}

function itemsOf({ roadbook }: RoadbookState, owner: number): Items {
  return (owner < 0 ? roadbook.stageGeoSafetyItems : roadbook.waypoints[owner]?.geoSafetyItems) ?? []
}

function store(state: RoadbookState, { owner, items }: ItemPlace): void {
  if (owner < 0) state.roadbook.stageGeoSafetyItems = items
  else changeWaypoint(state, owner, { geoSafetyItems: items })
  state.needsSave = true
}

/** Finds an item with its named owner, else with the stage, else with any waypoint. */
export function findSafetyItem(
  state: RoadbookState,
  itemId: string,
  waypointId?: number | string,
): (ItemPlace & { item: GeoSafetyItem }) | undefined {
  const named = findWaypointForSafety(state, waypointId)
  const owners = [...(named < 0 ? [] : [named]), -1, ...state.roadbook.waypoints.keys()]
  for (const owner of owners) {
    const items = itemsOf(state, owner)
    const item = items.find(({ eId }) => eId === itemId)
    if (item) return { owner, items, item }
  }
  return undefined
}

function change(
  state: RoadbookState,
  place: ReturnType<typeof findSafetyItem>,
  fields: Partial<GeoSafetyItem>,
) {
  if (!place) return
  const changed = { ...place.item, ...fields, updatedAt: Date.now() } as GeoSafetyItem
  store(state, { ...place, items: place.items.map((item) => (item === place.item ? changed : item)) })
}

function remove(state: RoadbookState, owner: number, itemId: string): void {
  const before = itemsOf(state, owner)
  const items = before.filter(({ eId }) => eId !== itemId)
  if (items.length < before.length) store(state, { owner, items })
}

export const safetyMutations: MutationTree<RoadbookState, SafetyMutations> = {
  updateWaypointSafetyData(state, { waypointId, safetyData }) {
    const index = findWaypointForSafety(state, waypointId)
    const waypoint = state.roadbook.waypoints[index]
    if (!waypoint || !safetyData) return
    changeWaypoint(state, index, { safetyData: { ...waypoint.safetyData, ...safetyData } })
    state.needsSave = true
  },
  addGeoSafetyItemToWaypoint(state, { waypointId, item }) {
    const owner = findWaypointForSafety(state, waypointId)
    const waypoint = state.roadbook.waypoints[owner]
    if (!waypoint) return
    store(state, { owner, items: [...itemsOf(state, owner), { ...item, waypointId: waypoint.t_uuid }] })
  },
  updateGeoSafetyItem: (state, { itemId, waypointId, updates }) =>
    change(state, findSafetyItem(state, itemId, waypointId), updates),
  moveGeoSafetyItem(state, { itemId, waypointId, lat, lng }) {
    const place = findSafetyItem(state, itemId, waypointId)
    // Areas and tapes have a line of coordinates and stay where they are.
    if (place && 'lat' in place.item) change(state, place, { lat, lng })
  },
  deleteGeoSafetyItemFromWaypoint(state, { waypointId, itemId }) {
    const owner = findWaypointForSafety(state, waypointId)
    if (owner >= 0) remove(state, owner, itemId)
  },
  addStageGeoSafetyItem(state, { item }) {
    const { waypointId: _, ...own } = item
    store(state, { owner: -1, items: [...itemsOf(state, -1), own] })
  },
  updateStageGeoSafetyItem(state, { itemId, updates }) {
    const items = itemsOf(state, -1)
    const item = items.find(({ eId }) => eId === itemId)
    change(state, item && { owner: -1, items, item }, updates)
  },
  deleteStageGeoSafetyItem: (state, { itemId }) => remove(state, -1, itemId),
}
