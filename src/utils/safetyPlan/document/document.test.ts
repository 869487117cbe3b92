/*
 * Checks the safety plan from two sides. The first test builds a whole document from a fixture
 * route while the picture, elevation and row calls reject, then reads pages, cover and asset
 * totals from the result. The second calls the legend directly with hand-placed items, so neither
 * route nor program is involved. Within the first test order matters: the route is changed between
 * two builds, and the page from the first is kept for comparison.
 */
import { expect, test } from 'vitest'
import { makeSafetyRoute } from '@/../test/fixtures/safetyRoute'
import { stageFacts } from '@/utils/itinerary/stageFacts'
import { createSafetyIcon, createSafetyLabel, createSafetyPolygon } from '@/model/safety/items'
import { safetyPlanContextFor, waypointControlLabel } from '../context'
import { buildSafetyPlanDocument } from './buildSafetyPlanDocument'
import { legendFor } from './legend'
import type { SafetyPlanExportDeps } from './types'

const distances = { fromStart: '', fromPrev: '', toFinish: '', offset: null }

/** Whatever asks the program fails, as long as a page can do without it. */
const bareProgram = (route: ReturnType<typeof makeSafetyRoute>): SafetyPlanExportDeps => ({
  // A rejected capture has to end as `mapImage: null` on the page; were it passed on, the awaited
  // build would reject and the test with it.
  capture: () => Promise.reject(new Error('no map')),
  contextFor: (waypoint) => safetyPlanContextFor(waypoint, stageFacts(route, [])),
  distancesFor: () => distances,
  controlLabel: (waypoint) => waypointControlLabel(waypoint, []),
  coordText: () => '',
  qr: () => Promise.reject(new Error('no code')),
  iconImage: () => Promise.reject(new Error('no picture')),
  elevationFor: () => Promise.reject(new Error('no ground')),
  rowSvgs: () => Promise.reject(new Error('no row')),
  rowRenderer: () => () => Promise.reject(new Error('no row')),
  onProgress: () => undefined,
})

test('every post has its page, whatever the program cannot give', async () => {
  // Twelve waypoints become five pages, since seven are covered: 5 + 7 = 12.
  const route = makeSafetyRoute({ points: 100, waypoints: 12 })
  route.stageGeoSafetyItems = [createSafetyIcon('ambulance', { lat: 0, lng: 0 })]
  const plan = await buildSafetyPlanDocument(route, bareProgram(route))
  // Seven of the twelve are covered by the third.
  expect(plan.posts.map(({ ordinal, postName }) => `${ordinal} ${postName}`)).toEqual([
    '1 Ford 1',
    '2 The long bend behind the old railway bridge',
    '3 Ford 3',
    '4 Ford 11',
    '5 Ford 12',
  ])
  const third = plan.posts[2]!
  // Sixteen marshals are two for each of eight waypoints: the post itself and the seven it covers.
  expect(third).toMatchObject({ mapImage: null, elevation: '–', qrImage: null, marshals: 16 })
  expect(third.coveredRows).toHaveLength(7)
  const covered = route.waypoints[third.coveredIndices[0]!]!
  // Hiding a covered waypoint takes its row off the page, 7 to 6, but its items still count in the
  // summary.
  covered.show = false
  const again = (await buildSafetyPlanDocument(route, bareProgram(route))).posts[2]!
  expect([again.coveredRows.length, again.summary.total]).toEqual([6, third.summary.total])
  // One name and seven more: the post comes along with those it covers.
  expect(third.coversText).toMatch(/^WP \S+( \+ WP \S+){7}$/)
  // The roster runs by role across all eight waypoints, not waypoint by waypoint.
  expect(third.marshalRoster.map(({ role }) => role)).toEqual([
    ...Array<string>(8).fill('Post Chief'),
    ...Array<string>(8).fill('Marshal'),
  ])
  expect(third.areaDetails[0]).toMatchObject({ name: 'Spectator Area – North Bank' })
  expect(third.areaDetails[0]!.lines.at(-1)).toBe('Outstanding: no marshals inside, barrier not stated')
  expect(plan.assets.stage).toMatchObject({ count: 1, marshals: 0 })
  const { count, marshals, posts } = plan.assets
  // The 1 is the ambulance of the stage, which belongs to no post but counts in the total.
  expect(count).toBe(1 + posts.reduce((sum, { assets }) => sum + assets.count, 0))
  expect(marshals).toBe(posts.reduce((sum, { roster }) => sum + roster.length, 0))
})

test('the legend counts what is alike, the nearest first, and keeps labels apart', () => {
  const near = { lat: 45, lng: 6 }
  // 0.01 degrees of latitude is about 1.1 km, enough to put the post chiefs behind the steward.
  const far = { lat: 45.01, lng: 6 }
  const area = (name: string) => createSafetyPolygon([near, far], 'safety', { kind: 'spectator', name })
  const rows = legendFor(
    [
      createSafetyLabel(45, 6, 'A'),
      createSafetyLabel(45, 6, 'B'),
      area('North'),
      area('South'),
      createSafetyIcon('ambulance', { lat: NaN, lng: NaN }),
      createSafetyIcon('post-chief', far),
      createSafetyIcon('steward', near),
      createSafetyIcon('post-chief', far),
    ],
    { lat: 45, lon: 6 },
  )
  expect(rows.map(({ name, count }) => `${name} ${count}`)).toEqual([
    'Steward 1',
    'Post Chief 2',
    'Ambulance 1',
    'Spectator Area – North 2',
    '“A” 1',
    '“B” 1',
  ])
})
