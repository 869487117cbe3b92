/*
 * Pins down the order in which the two classifiers weigh class, surface and grade, and what each
 * navigability check leaves out. The same tags may give different types by source: 'motorway_link'
 * is 12 for an OpenStreetMap way but 18 for a tile road.
 */
import { expect, it } from 'vitest'
import { classifyMapboxRoadType, isNavigableMapboxClass, type TileRoadKind } from './mapboxRoadTypeClassifier'
import { classifyRoadType, isNavigableHighway, type RoadTags } from './osmRoadTypeClassifier'

// The third value is the type with `paveLean`, given only where it differs. Surface outranks
// grade, so sand with grade1 is 4; `tracktype` outranks `smoothness`, so grade2 with very_bad
// stays 6.
it.each<[RoadTags, number, number?]>([
  [{ highway: 'motorway_link' }, 12],
  [{ highway: 'residential' }, 6, 18],
  [{ highway: 'unclassified', surface: 'Asphalt' }, 18],
  [{ highway: 'primary', surface: 'dirt', tracktype: 'grade5' }, 18],
  [{ highway: 'path', surface: 'asphalt' }, 4],
  [{ highway: 'track' }, 6],
  [{ highway: 'track', tracktype: 'grade2', smoothness: 'very_bad' }, 6],
  [{ highway: 'track', tracktype: 'grade4' }, 4],
  [{ highway: 'track', smoothness: 'very_bad' }, 4],
  [{ highway: 'track', surface: 'sand', tracktype: 'grade1' }, 4],
  [{ highway: 'busway' }, 6],
])('draws the way %j as type %i', (tags, type, paveLean = type) => {
  expect([classifyRoadType(tags), classifyRoadType(tags, true)]).toEqual([type, paveLean])
})

// A poor grade lowers 'service' to 4 but leaves 'street' at 18. 'constructor' must not find an
// inherited property in the surface table.
it.each<[TileRoadKind, number]>([
  [{ class: 'Motorway' }, 12],
  [{ class: 'motorway_link' }, 18],
  [{ class: 'primary', surface: 'dirt' }, 4],
  [{ class: 'primary', surface: 'gravel' }, 6],
  [{ class: 'path', surface: 'paved' }, 4],
  [{ class: 'service' }, 18],
  [{ class: 'service', tracktype: 'grade4' }, 4],
  [{ class: 'street', smoothness: 'horrible' }, 18],
  [{ class: 'track' }, 6],
  [{ class: 'constructor', surface: 'constructor' }, 6],
])('draws the tile road %j as type %i', (road, type) => expect(classifyMapboxRoadType(road)).toBe(type))

it('leaves out what no car can take', () => {
  expect(['track', 'path', 'steps', 'Razed', undefined].map(isNavigableHighway)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ])
  // Unlike a way without a `highway`, a tile road without a class counts as navigable.
  expect(['path', 'Steps', undefined].map(isNavigableMapboxClass)).toEqual([true, false, true])
})
