/*
 * Checks the assembled menu and the states worked out from it, with one set of inputs for all
 * tests. The state tests differ in the editor: statesOf starts from a fresh one of the given
 * format and lays the test's own fields over it.
 */
import { expect, test } from 'vitest'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Format } from '@/model/types'
import { applicationMenu, type MenuInputs } from '.'
import { freshEditor, type Editor } from './editor'
import type { MenuEntry } from './entry'
import { menuStates } from './states'

const inputs: MenuInputs = {
  t: (text) => text,
  version: '1.0.0',
  isMac: false,
  isDevelopment: true,
  recentFiles: ['/a/1.vl2', '/b/2.vl2', '/a/1.vl2'],
  customTileLayers: [{ id: 'custom-tile-1', name: 'Club', url: 'https://x/{z}/{x}/{y}', tms: false }],
  mapWaypointLabelDistance: false,
  hasRestrictedZones: true,
}

/**
 * Goes depth first, each entry before its submenu, so the list keeps the order of the menu.
 */
const all = (entries: MenuEntry[]): MenuEntry[] =>
  entries.flatMap((entry) => [entry, ...all(entry.submenu ?? [])])

/** What the menu of an editor shows, by id. */
function statesOf(format: Format, editor: Partial<Editor> = {}) {
  const states = menuStates(applicationMenu(inputs), { ...freshEditor(format), ...editor })
  return Object.fromEntries(states.map(({ id, ...state }) => [id, state]))
}

test('every id names one item', () => {
  // Entries without an id turn into an empty list and vanish. What remains below are ids that
  // already stood earlier; statesOf needs there to be none, since a later state would overwrite
  // the first.
  const ids = all(applicationMenu(inputs)).flatMap(({ id }) => id ?? [])
  expect(ids.filter((id, index) => ids.indexOf(id) !== index)).toEqual([])
})

// 1.vl2 is both the first and the last path given, yet stands second, as its repeat is ignored.
// The undefined is the separator, which has neither name nor label.
test('recent files stand newest first, each once', () => {
  const recent = all(applicationMenu(inputs)).find(({ id }) => id === 'recent-files')
  expect(recent?.submenu?.map(({ name, label }) => name ?? label)).toEqual([
    '2.vl2',
    '1.vl2',
    undefined,
    'Clear Recent',
  ])
})

test('each format offers what it can show', () => {
  const shown = (format: Format) =>
    Object.entries(statesOf(format))
      .filter(([id, { visible }]) => visible && /^(roadbook-|file-export-device)/.test(id))
      .map(([id]) => id)
  expect(shown('road_rally')).toEqual(['roadbook-thousandths-on'])
  expect(shown('cross_country_dakar').filter((id) => id.startsWith('roadbook-show'))).toEqual([
    'roadbook-show-wpm-details',
    'roadbook-show-wpm-ordinals',
  ])
  // There are 22 device ids, three of them under ERTF; TerraPirata has no visible rule and isn't
  // counted.
  expect(shown('cross_country').filter((id) => id.startsWith('file-export-device'))).toHaveLength(21)
  expect(statesOf('cross_country_dakar')['waypoint-number-on-map']).toMatchObject({ distanceMode: true })
})

test('the waypoint menu follows the selection, and keeps the start of the roadbook', () => {
  const selected = { ...getEmptyWaypoint(), show: true }
  const states = (selectedIndex: number) => statesOf('cross_country', { selected, selectedIndex })
  expect(statesOf('cross_country')['waypoint-none-selected']).toMatchObject({ visible: true })
  // Index 0 is the start of the roadbook: deletion is shown there but disabled, and index 1 allows
  // it.
  expect(states(0)['waypoint-delete']).toEqual({ visible: true, enabled: false })
  expect(states(1)['waypoint-delete']).toEqual({ visible: true, enabled: true })
  expect(states(1)['trackpoint-delete']).toMatchObject({ visible: false })
})

test('decimals that another format has chosen read as two', () => {
  // 'off' is for cross-country formats, so in a road rally printedStyle falls back to 'on' and the
  // mark moves there.
  const route = getEmptyRoute('metric', 1, 'road_rally', { hundredthsStyle: 'off' })
  const states = statesOf('road_rally', { route })
  expect(states['roadbook-decimal-on']).toMatchObject({ checked: true })
  expect(states['roadbook-decimal-off']).toMatchObject({ checked: false })
})
