/*
 * Edits the safety data of waypoints and the safety items that a waypoint or the stage keeps. An
 * owner number stands for either kind of list, so that itemsOf and store can read and write both.
 * An item is found by its id, then its list is written back as a copy in which it is changed or
 * left out. The mutations are wrapped in asSteps, which makes them steps of the history.
 */
import type { GeoSafetyItem } from '@/model/safety/types'
import type { Waypoint } from '@/model/types'
import type { MutationTree } from '@/stores/store'
import { sameData } from '@/utils/data/sameData'
import { asSteps, type EditedRoute } from '../asSteps'
import { changeWaypoint, findWaypoint } from '../changeWaypoint'
import type { RoadbookState, SafetyMutations } from '../types'

type Items = GeoSafetyItem[]

/** The waypoint that a number names by position and a text by identity. */
function findWaypointForSafety(
  state: EditedRoute,
  waypointId: number | string | undefined,
): Waypoint | undefined {
  const index = typeof waypointId === 'string' ? findWaypoint(state, waypointId) : waypointId
  return index === undefined ? undefined : state.roadbook.waypoints[index]
}

/** Where a safety item is kept: a waypoint's list, or the stage's at -1. */
interface ItemPlace {
  owner: number
  items: Items
}

function itemsOf({ roadbook }: EditedRoute, owner: number): Items {
  // A missing list reads as empty, so callers can search and spread it unchecked. It becomes part
  // of the route only when store writes it.
  return (owner < 0 ? roadbook.stageGeoSafetyItems : roadbook.waypoints[owner]?.geoSafetyItems) ?? []
}

function store(state: EditedRoute, { owner, items }: ItemPlace): void {
  if (owner < 0) state.roadbook.stageGeoSafetyItems = items
  else changeWaypoint(state, owner, { geoSafetyItems: items })
}

/** An item of its named owner, else of the stage, else of any waypoint. */
function placeOfItem(
  state: EditedRoute,
  itemId: string,
  waypointId?: number | string,
): (ItemPlace & { item: GeoSafetyItem }) | undefined {
  const named = findWaypointForSafety(state, waypointId)
  // The named waypoint comes first and so wins if an id occurs twice. With waypoint 2 named in a
  // route of three, the order is 2, -1, 0, 1, 2; the second look at 2 is merely repeated.
  const owners = [...(named ? [named.waypointid] : []), -1, ...state.roadbook.waypoints.keys()]
  for (const owner of owners) {
    const items = itemsOf(state, owner)
    const item = items.find(({ eId }) => eId === itemId)
    if (item) return { owner, items, item }
  }
  return undefined
}

function change(state: EditedRoute, place: ReturnType<typeof placeOfItem>, fields: Partial<GeoSafetyItem>) {
  // Compared before the time is stamped: with a new updatedAt in it, an unchanged item would look
  // changed and be stored.
  if (!place || sameData({ ...place.item, ...fields }, place.item)) return
  const changed = { ...place.item, ...fields, updatedAt: Date.now() } as GeoSafetyItem
  // Matches the very record that was found, not its id, and keeps the order of the list.
  store(state, { ...place, items: place.items.map((item) => (item === place.item ? changed : item)) })
}

function remove(state: EditedRoute, owner: number, itemId: string): void {
  const before = itemsOf(state, owner)
  const items = before.filter(({ eId }) => eId !== itemId)
  // Filtering can only shorten the list, so an equal length means that the id was not in it and
  // nothing needs writing.
  if (items.length < before.length) store(state, { owner, items })
}

export const safetyMutations: MutationTree<RoadbookState, SafetyMutations> = asSteps<SafetyMutations>({
  updateWaypointSafetyData(state, { waypointId, safetyData }) {
    const waypoint = findWaypointForSafety(state, waypointId)
    if (!waypoint || !safetyData) return
    // Fields that are not given keep their values; a list among those given replaces the old list
    // whole.
    changeWaypoint(state, waypoint.waypointid, { safetyData: { ...waypoint.safetyData, ...safetyData } })
  },
  addGeoSafetyItemToWaypoint(state, { waypointId, item }) {
    const waypoint = findWaypointForSafety(state, waypointId)
    if (!waypoint) return
    const owner = waypoint.waypointid
    // The item refers to its waypoint by identity, since positions shift when waypoints are
    // inserted or deleted before it.
    store(state, { owner, items: [...itemsOf(state, owner), { ...item, waypointId: waypoint.t_uuid }] })
  },
  updateGeoSafetyItem: (state, { itemId, waypointId, updates }) =>
    change(state, placeOfItem(state, itemId, waypointId), updates),
  moveGeoSafetyItem(state, { itemId, waypointId, lat, lng }) {
    const place = placeOfItem(state, itemId, waypointId)
    // Areas and tapes have a line of coordinates and stay where they are.
    if (place && 'lat' in place.item) change(state, place, { lat, lng })
  },
  // Looks in the named waypoint's list alone, without the wider search that placeOfItem does.
  deleteGeoSafetyItemFromWaypoint(state, { waypointId, itemId }) {
    const owner = findWaypointForSafety(state, waypointId)
    if (owner) remove(state, owner.waypointid, itemId)
  },
  addStageGeoSafetyItem(state, { item }) {
    // An item of the stage belongs to no waypoint, so a waypointId that came with it is dropped
    // from the copy.
    const { waypointId: _, ...own } = item
    store(state, { owner: -1, items: [...itemsOf(state, -1), own] })
  },
  deleteStageGeoSafetyItem: (state, { itemId }) => remove(state, -1, itemId),
})
