/*
 * Tests the icon index in two ways: small made-up libraries pin down the lookup and replacement
 * rules, and the program's own catalogue confirms that real icons are found. The catalogue cases
 * depend on names and numbers in the manifest, so a change there can fail them without any change
 * to the lookup code.
 */
import { expect, it } from 'vitest'
import { catalogue, isTerrainIcon } from './catalogue'
import { indexIcons } from './iconLibrary'
import type { IconRecord } from './iconRecord'

const icon = (id: string, fields: Partial<IconRecord> = {}): IconRecord => ({
  id,
  name: id,
  src: '',
  ...fields,
})

it('prefers icons in use, and finds retired ones where there is no other', () => {
  // The retired icon stands first in the list, so finding `current` proves that being in use
  // counts for more than position.
  const retired = icon('a', { disabled: true, type: 'dss', cap_type: 'cap' })
  const current = icon('b', { type: 'dss' })
  const { findByProp } = indexIcons([retired, current, icon('c', { type: 'dss' })])
  expect(findByProp('type', 'dss')).toBe(current)
  expect(findByProp('cap_type', 'cap')).toBe(retired)
  expect(findByProp('type', undefined)).toBeUndefined()
})

it.each([
  ['a chain', { a: 'b', b: 'c', c: undefined }, 'c'],
  ['a chain that ends nowhere', { a: 'b', b: 'gone' }, 'b'],
  ['an icon that replaces itself', { a: 'a' }, 'a'],
])('follows %s to the newest version', (_, chain, newest) => {
  // Entries keep the order in which the chain is written, so `icons[0]` is `a`, where the search
  // starts. In the second case `gone` has no record, and the answer is the last icon that exists,
  // `b`.
  const icons = Object.entries(chain).map(([id, superceded_by]) => icon(id, { superceded_by }))
  const { resolveSupercededBy } = indexIcons(icons)
  expect(resolveSupercededBy(icons[0])?.id).toBe(newest)
})

it('ends a chain that runs in a circle', () => {
  const icons = [icon('a', { superceded_by: 'b' }), icon('b', { superceded_by: 'a' })]
  // Asks only for some icon, not a particular one: the point is that the search returns at all.
  expect(indexIcons(icons).resolveSupercededBy(icons[0])).toBeDefined()
})

it.each([
  ['danger', '2', 'Danger Level 2'],
  ['fz', undefined, 'Finish Speed Limit'],
  ['speed', '50', 'Speed Limit 50'],
  ['reset', undefined, 'Reset to Distance to Zero'],
  ['ass', undefined, 'Finish Special Stage'],
  ['nothing', undefined, undefined],
])('the icon for the element %s %s is %s', (element, text, name) => {
  // Compares the name up to its first dot; an element without an icon gives undefined through the
  // optional chain.
  expect(catalogue.findByTag(element, text)?.name.split('.')[0]).toBe(name)
})

it('knows old icon numbers by the oldest version, and leads from there to the newest', () => {
  const old = catalogue.iconsByLegacyId.get(184)
  expect(old).toMatchObject({ name: 'Street Sign Left', disabled: true })
  expect(catalogue.resolveSupercededBy(old)).toMatchObject({ legacy_id: 184, disabled: false })
  const tick = catalogue.iconsByLegacyId.get(886639)
  // An icon that is already the newest comes back as the same object.
  expect(catalogue.resolveSupercededBy(tick)).toBe(tick)
})

it('tells terrain from landmarks', () => {
  expect(isTerrainIcon(catalogue.findByProp('name', 'Roundabout')!.id)).toBe(false)
  expect(isTerrainIcon('')).toBe(false)
})
