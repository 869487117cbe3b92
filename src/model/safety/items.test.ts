/*
 * Checks the markers of the safety plan and the items made from them: what the planner offers,
 * which category an item counts for, how unknown kinds fall back, where an item is measured from
 * and how it is found in a route.
 */
import { expect, test } from 'vitest'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import {
  createSafetyIcon,
  createSafetyLabel,
  createSafetyPolygon,
  createSafetyTapeLine,
  findGeoSafetyItem,
  hasPosition,
  itemAnchor,
  itemCategory,
} from './items'
import { findSafetyIconById, getSafetyIconsByGroup, SafetyIconLibrary } from './safetyIcons'
import { marshalRank, polygonKind, SafetyIconGroups, tapeVariantSpec } from './vocabularies'

const here = { lat: 45, lng: 6 }
const at = (lat: number, lng: number) => ({ lat, lng })

test('the strip offers every live icon in its group', () => {
  // 73 counts the three retired markers as well; the groups below leave them out, and 62 + 8 = 70.
  expect(SafetyIconLibrary).toHaveLength(73)
  expect(SafetyIconGroups.map(({ id }) => getSafetyIconsByGroup(id).length)).toEqual([62, 8])
  expect(findSafetyIconById('no-spectators')).toMatchObject({
    name: 'No Spectators',
    src: '/safety-icons/spectator-no.svg',
    retired: true,
  })
})

test('an icon counts for those whom it is for, whatever it was placed as', () => {
  expect(itemCategory(createSafetyIcon('photographer', here))).toBe('media')
  // The library has no "drone", so the category given at placing decides.
  expect(itemCategory(createSafetyIcon('drone', here, 'media'))).toBe('media')
  // The cast lets in a category that the type forbids; whatever is not "media" counts as safety.
  expect(itemCategory({ ...createSafetyLabel(45, 6, 'Gate'), category: 'press' as 'media' })).toBe('safety')
})

test('kinds of another version look like the first of ours', () => {
  const area = createSafetyPolygon([here], 'safety', { kind: 'car-park' })
  expect(area).toMatchObject({ kind: 'spectator', fillColor: '#00FF0040', strokeWidth: 2 })
  expect(polygonKind({ kind: 'car-park' })).toBe('spectator')
  expect(tapeVariantSpec('rope').name).toBe('Red/White Tape')
  expect(createSafetyPolygon([here], 'media', { kind: 'media' }).strokeColor).toBe('#6F2DBD')
  expect(marshalRank('stage-commander')).toBe(7)
})

test('an item stands where it is measured from', () => {
  const corners = [at(0, 0), at(0, 4), at(4, 4), at(4, 0)]
  // The mean of the four corners: (0 + 0 + 4 + 4) / 4 = 2 for the latitude, and the same for the
  // longitude.
  expect(itemAnchor(createSafetyPolygon(corners))).toEqual(at(2, 2))
  // The corner with NaN is dropped first. Four remain, and floor((4 - 1) / 2) = 1 picks the second
  // of them.
  expect(itemAnchor(createSafetyTapeLine([at(NaN, 0), ...corners]))).toEqual(at(0, 4))
  expect(itemAnchor(createSafetyLabel(NaN, 6, 'Gate'))).toBeNull()
  expect(hasPosition(createSafetyLabel(45, 6, 'Gate'))).toBe(false)
})

test('an item is found wherever it is kept', () => {
  // Both come from the same marker, so only their own `eId` tells them apart.
  const [first, second] = [createSafetyIcon('steward', here), createSafetyIcon('steward', here)]
  const route = {
    ...getEmptyRoute('metric', 0, 'cross_country'),
    waypoints: [getEmptyWaypoint(), { ...getEmptyWaypoint(), geoSafetyItems: [first] }],
    stageGeoSafetyItems: [second],
  }
  expect(findGeoSafetyItem(route, first.eId)?.waypointIndex).toBe(1)
  expect(findGeoSafetyItem(route, second.eId)).toEqual({ item: second, waypointIndex: -1 })
  expect(findGeoSafetyItem(route, 'x')).toBeUndefined()
})
