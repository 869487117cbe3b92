/*
 * Checks how waypoint names are put together: the event code from the roadbook's name, the labels
 * and speed figures from the icons, and the choice among several danger levels.
 */
import { expect, it } from 'vitest'
import { collapseDangerLevels, composeWaypointName, roadbookPrefix, type NamedWaypoint } from '.'

const TIME_CONTROL = 'c156fa6a-4f71-4223-b8a0-ad0bd7bbe174'
const STOP_CONTROL = '362f1ef3-4b11-4fce-b128-78f39e8983fe'
const START_LIMIT = 'abcf7797-9827-44b1-b061-2e3230c33b5d'
const FINISH_LIMIT = '854d3cb4-cee2-4648-aa48-a48ab985a09c'
const SIGN_50 = '53cb2146-c977-41ec-8132-b648cf87fa78'
const SIGN_30 = '33b6a49a-6796-44e3-a173-37437993e0e3'
const END_50 = 'db0f1e9c-d20d-4960-8f95-77344b86ff06'

/**
 * Holds only what the naming reads of an element, its type and id; the cast covers the rest.
 */
const withNotes = (...ids: string[]) =>
  ({ notes: { elements: ids.map((id) => ({ type: 'Icon', eId: id, id })) } }) as NamedWaypoint

// Whatever is not a plain letter or digit parts words, so "Côte" counts as "C" and "te" and gives
// RCTS. Five words are cut to four letters.
it.each([
  ['Cross Country Rally Sample', 'CCRS'],
  ['Desert 500', 'D5'],
  ['Tundra', 'TUN'],
  ['north coast', 'NC'],
  ['A B C D E', 'ABCD'],
  ['Rallye Côte Sud', 'RCTS'],
  ['…', ''],
  [undefined, ''],
])('takes the event code of %s', (name, code) => expect(roadbookPrefix(name)).toBe(code))

// Figures go right behind the zone's label, even with another control between zone and sign.
it.each([
  [[], 'CCRS 007'],
  [[TIME_CONTROL], 'CCRS 007 - Time Control'],
  [[STOP_CONTROL, TIME_CONTROL, STOP_CONTROL], 'CCRS 007 - Stop Control Time Control'],
  [[START_LIMIT, SIGN_50, SIGN_30], 'CCRS 007 - Start Speed Limit 50 30'],
  [[FINISH_LIMIT, END_50], 'CCRS 007 - Finish Speed Limit 50'],
  [[START_LIMIT, TIME_CONTROL, SIGN_50], 'CCRS 007 - Start Speed Limit 50 Time Control'],
  [[SIGN_50], 'CCRS 007 - Speed Limit 50'],
])('names a waypoint with the icons %j', (ids, name) =>
  expect(composeWaypointName(withNotes(...ids), '007', 'CCRS')).toBe(name),
)

// At equal levels the first label stays, global or not.
it.each([
  [['Danger Level 1'], ['Danger Level 1']],
  [
    ['Global Danger Level 1', 'Stop', 'Danger Level 2'],
    ['Stop', 'Danger Level 2'],
  ],
  [['Global Danger Level 2', 'Danger Level 2'], ['Global Danger Level 2']],
])('keeps the highest danger of %j', (labels, kept) => expect(collapseDangerLevels(labels)).toEqual(kept))
