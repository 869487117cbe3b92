import type { Page } from '@playwright/test'
import { getEmptyRoute } from '../../src/model/emptyRoute'
import { getEmptyWaypoint } from '../../src/model/emptyWaypoint'
import type { Format, Route, Waypoint } from '../../src/model/types'
import type { ProgramStore } from '../../src/stores'

/** Kilometres between two parallels one degree apart. */
const DEGREE = (Math.PI / 180) * 6371.0088

/** A route due north with entries at these kilometres. */
export function routeNorth(format: Format, entries: [km: number, fields?: Partial<Waypoint>][]): Route {
  const route = getEmptyRoute('metric', 1, format)
  route.waypoints = entries.map(([km, fields], waypointid) => ({
    ...getEmptyWaypoint(),
    waypointid,
    lat: km / DEGREE,
    lon: 0,
    ele: 0,
    show: true,
    ...fields,
  }))
  return route
}

/** Puts a route in the place of the open one. */
export async function showRoute(page: Page, route: Route): Promise<void> {
  await page.evaluate((text) => {
    const { store } = window as unknown as { store: ProgramStore }
    const roadbook = JSON.parse(text) as Route
    for (const waypoint of roadbook.waypoints) waypoint.overridenSmartTags = new Map()
    store.commit('setState', { roadbook, selectedWptId: -1, selectedWptUuid: '-1' })
    store.commit('recalculateDistances')
  }, JSON.stringify(route))
}

/** What the page's store holds, such as `(state) => state.roadbook.selectedWptId`. */
export function read<T>(page: Page, getter: (state: ProgramStore['state']) => T): Promise<T> {
  return page.evaluate(`(${getter.toString()})(store.state)`)
}
