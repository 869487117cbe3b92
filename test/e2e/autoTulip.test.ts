/*
 * Drafts tulips for a route through three known crossings and reviews them by keyboard and by
 * badge. Road data comes from a local server whose address the program gets through its
 * environment, so the expected number of side roads is fixed. The steps build on each other: the
 * later checks rely on all entries having been approved before.
 */
import { text } from 'node:stream/consumers'
import type { Page } from '@playwright/test'
import { getEmptyWaypoint } from '../../src/model/emptyWaypoint'
import type { Route } from '../../src/model/types'
import { answerRoads, crossings, routeOf } from '../fixtures/crossings'
import { serveLocally, type LocalServer } from '../fixtures/localServer'
import { makeRoute } from '../fixtures/makeRoute'
import { expect, test as base } from './program'
import { read, showRoute } from './route'

const chosen = ['a side road to the right', 'a staggered crossing', 'a small roundabout']
/**
 * The centres lie 0.02 degrees of latitude apart, at 45, 45.02 and 45.04, far enough to tell them
 * apart by map position.
 */
const placed = chosen
  .map((name) => crossings[name]!)
  .map((crossing, i) => ({
    crossing,
    center: { lat: 45 + i / 50, lon: 7 },
  }))

/** A route through the crossings, each of them an entry without a drawing. */
function route(): Route {
  const route = makeRoute({ points: 2, waypoints: 2 })
  // Of each crossing's points only the one at `waypoint` is shown; the others just shape the
  // track.
  const points = placed.flatMap(({ crossing, center }) => {
    const { points, waypoint } = routeOf(crossing, center)
    return points.map((position, i) => ({ ...getEmptyWaypoint(), ...position, show: i === waypoint }))
  })
  // Numbered after joining, so that the ids run on across the crossings.
  return { ...route, waypoints: points.map((point, waypointid) => ({ ...point, waypointid })) }
}

/** The public road-data server, on this machine. */
let server: LocalServer
const test = base.extend({
  start: async ({}, use) => {
    // The query arrives percent-encoded in the body and is decoded before the roads around the
    // placed crossings are looked up.
    server = await serveLocally(async (request, response) => {
      response.end(answerRoads(decodeURIComponent(await text(request)), placed))
    })
    await use({ env: { VL_OVERPASS_SERVER: server.address } })
    server.close()
  },
})

/** The side roads and the review of each entry's tulip. */
const tulips = (page: Page) =>
  read(page, ({ roadbook: { revisions, roadbook } }) =>
    revisions.shown.map((index) => {
      // `shown` holds positions in the full list of waypoints, hidden points included.
      const { elements, t_reviewStatus } = roadbook.waypoints[index]!.tulip
      return [elements.filter(({ type }) => type === 'Road').length, t_reviewStatus]
    }),
  )

test('tulips are drafted from road data and reviewed by key', async ({ program, page }) => {
  await showRoute(page, route())
  await program.commit('toggleAutoTulipVectorOnly')
  await page.getByRole('button', { name: 'I Understand' }).click()
  await page.getByRole('button', { name: 'Tulipwise', exact: true }).click()
  await expect(page.getByText('Reviewed 0 of 4')).toBeVisible()
  // The first entry has no side road; the other three follow the order of `chosen`.
  expect(await tulips(page)).toEqual([
    [0, 'auto'],
    [1, 'auto'],
    [2, 'auto'],
    [2, 'auto'],
  ])

  await page.getByRole('button', { name: 'Review next' }).click()
  const rows = page.locator('.waypoint')
  // Each Enter approves one tulip and moves on, so the next round expects the following row in
  // view.
  for (const reviewed of [1, 2, 3]) {
    await expect(rows.nth(reviewed - 1)).toBeInViewport()
    await page.keyboard.press('Enter')
    await expect(page.getByText(`Reviewed ${reviewed} of 4`)).toBeVisible()
  }
  // This key moves the focus into the fourth tulip's canvas, so the review is resumed by its
  // button before the last approval.
  await page.keyboard.press('e')
  await expect(rows.nth(3).locator('.tulipcanvas')).toBeFocused()
  await page.getByRole('button', { name: 'Review next' }).click()
  await page.keyboard.press('a')
  await expect(page.getByText('✓ All approved')).toBeVisible()

  // Approved tulips are not drafted again, and their status stays.
  await program.commit('requestAutoTulipRegeneration')
  await expect(page.getByText('Nothing to draft')).toBeVisible()
  expect((await tulips(page)).map(([, status]) => status)).toEqual(Array(4).fill('approved'))

  // The badge brings the map there, also to the row that is selected.
  const latitude = () => read(page, ({ view }) => view.mapPosition.lat)
  await program.commit('toggleAutoTulipReview', false)
  await program.commit('scrollMapTo', 0)
  // The limits 45.01 and 45.03 separate the start of the route from the crossing at 45.04.
  await expect.poll(latitude).toBeLessThan(45.01)
  await rows.nth(3).locator('.tulip-review-badge').click()
  await expect.poll(latitude).toBeGreaterThan(45.03)

  // Without the review it says itself that a tulip has been seen.
  await program.commit('toggleAutoTulipVectorOnly')
  // All four were approved above, so an `auto` among them shows that the click on the badge took
  // the approval back.
  await rows.nth(3).locator('.tulip-review-badge').click()
  await expect.poll(() => tulips(page)).toContainEqual([2, 'auto'])
})
