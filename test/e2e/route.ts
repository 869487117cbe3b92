import { expect, type Locator, type Page } from '@playwright/test'
import type { CellContainer } from '../../src/components/cell/cell'
import type { Point } from '../../src/model/elements'
import type { Route } from '../../src/model/types'
import type { ProgramStore } from '../../src/stores'

/** In the page. */
declare const store: ProgramStore

/** Puts a route in the place of the open one. */
export async function showRoute(page: Page, route: Route): Promise<void> {
  await page.evaluate((text) => {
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

/** Where the lowest object of a drawing is, to be clicked. */
export async function firstObject(cell: Locator): Promise<Point> {
  let place: Point | undefined
  await cell.hover()
  await expect(async () => {
    place = await cell.evaluate((container) => {
      const object = (container as CellContainer)._canvas?.getObjects()[0]
      return object && { x: object.getCenterPoint().x, y: object.getCenterPoint().y }
    })
    expect(place).toBeDefined()
  }).toPass()
  return place!
}
