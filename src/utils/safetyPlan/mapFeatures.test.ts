/*
 * Checks how placed items become map features, how the filter narrows them and which item a click
 * lands on. The tests share four items on a small grid of degrees and project longitude to x and
 * latitude to y unchanged, so click positions can be read straight off the coordinates.
 */
import { expect, test } from 'vitest'
import {
  createSafetyIcon,
  createSafetyLabel,
  createSafetyPolygon,
  createSafetyTapeLine,
} from '@/model/safety/items'
import type { GeoSafetyItem } from '@/model/safety/types'
import { hitItem } from './hitItems'
import { filterItems, safetyFeatures } from './mapFeatures'

const at = (lat: number, lng: number) => ({ lat, lng })
const placed = (...items: GeoSafetyItem[]) => items.map((item) => ({ item, waypointIndex: -1 }))

const area = createSafetyPolygon([at(0, 0), at(0, 100), at(90, 100), at(90, 0)], 'safety', {
  kind: 'car-park',
  fillColor: '#FF000040',
})
const tape = createSafetyTapeLine([at(50, -50), at(50, 150)])
const icon = createSafetyIcon('photographer', at(50, 50), 'safety', { name: 'Lens', scale: 0 })
const label = createSafetyLabel(50, 60, 'Gate')

test('items are drawn as what they are, also those of another version', () => {
  // The last polygon has two points, too few for an area, so three items give two features. The
  // icon's scale of 0 comes out as 1.
  const features = safetyFeatures(placed(area, icon, createSafetyPolygon([at(0, 0), at(0, 1)])), String)
  expect(features.map(({ properties }) => properties)).toMatchObject([
    { itemType: 'polygon', label: 'Spectator Area', fillColor: '#FF0000' },
    { itemType: 'icon', iconImage: 'safety-photographer', scale: 1 },
  ])
})

test('the filter goes by whom an item is for, and by its name', () => {
  const shown = (categories: ('safety' | 'media')[], search = '') =>
    filterItems(placed(area, icon, label), { categories, search }).map(({ item }) => item.type)
  expect(shown(['media'])).toEqual(['icon'])
  expect(shown(['safety', 'media'], ' lens ')).toEqual(['icon'])
})

test('a click meets the uppermost item', () => {
  const all = safetyFeatures(placed(label, icon, tape, area), String)
  const hit = (x: number, y: number, options = {}) =>
    hitItem(all, { x, y }, ([lng, lat]) => ({ x: lng!, y: lat! }), options)
  // The label and the tape are 2 away and the area lies beneath; the label wins although it comes
  // first in the list.
  expect(hit(60, 52)).toBe(label.eId)
  expect(hit(60, 52, { kinds: ['icon'] })).toBe(icon.eId)
  // Three off the tape and left of the area, whose edge is at x 0.
  expect(hit(-20, 53)).toBe(tape.eId)
  expect(hit(10, 10)).toBe(area.eId)
  expect(hit(10, -5)).toBeUndefined()
  // Five outside the area's edge, which a tolerance of 6 bridges.
  expect(hit(10, -5, { tolerance: 6 })).toBe(area.eId)
})
