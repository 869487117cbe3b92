/*
 * Holds the quick writer against `expectedText`, which gets the same result from `JSON.stringify`
 * and a replacer. The routes carry odd values, edits, texts that follow other data, and added
 * pictures. Where whole texts are compared, a difference in indentation or in the order of members
 * fails as well.
 */
import { expect, it } from 'vitest'
import { FORMATS } from '@/model/formats'
import { getEmptySectionHeader } from '@/model/sections'
import type { Route } from '@/model/types'
import { makeRoute, randomNumbers } from '../../../test/fixtures/makeRoute'
import { serialize } from './serialize'

/** The same rules, one call a member: slow and plain. */
function expectedText(route: Route): string {
  const kept = ['t_uuid', 't_reviewStatus', 't_auto']
  const replacer = (member: string, value: unknown) => {
    if (member.startsWith('t_') && !kept.includes(member)) return undefined
    // `45.5e0 N` becomes 45.5, while `east` becomes NaN, which JSON writes as null.
    if (['lat', 'lon', 'ele'].includes(member) && typeof value === 'string') return parseFloat(value)
    return value instanceof Map ? { dataType: 'Map', value: [...value] } : value
  }
  return JSON.stringify({ route, _provenance: '' }, replacer, 2)
}

it.each(FORMATS)('writes a %s roadbook as JSON without derived values', (format) => {
  const route = makeRoute({ points: 300, waypoints: 60, format })
  Object.assign(route.waypoints[3]!, { t_distance: 1.2, lat: '45.5e0 N', lon: 'east', ele: null })
  // The quote, the line break, the accented letter and the lone surrogate all lie outside
  // `plainText`, so `quoted` has to leave them to `JSON.stringify`.
  Object.assign(route.waypoints[4]!, {
    t_cap: 12,
    customURL: 'a "quote" \\ \n\u2028 é 路 \ud800',
    overridenSmartTags: new Map([
      ['tc', true],
      ['distance_to_next', true],
    ]),
    geoSafetyItems: [{ eId: 'x', lat: '1.5', t_x: 1, nothing: undefined, list: [undefined, NaN, [], {}] }],
  })
  // `t_reviewStatus` is stored, so this tulip must not be written by the shortcut for untouched
  // ones, which would lose it.
  route.waypoints[5]!.tulip = { ...route.waypoints[5]!.tulip, t_reviewStatus: 'auto' }
  const track = route.waypoints[6]!.tulip.elements[0]!
  // This member is not stored: it must neither appear in the text nor make the track count as
  // drawn on.
  if (track.type === 'Track') track.roadIn = { ...track.roadIn, t_inheritedTrackType: 8 }
  expect(serialize(route)).toBe(expectedText(route))
})

it('writes what edits changed, wherever the waypoints have moved', () => {
  const route = makeRoute({ points: 300, waypoints: 5 })
  const random = randomNumbers(1)
  for (let edit = 0; edit < 60; edit++) {
    const { waypoints } = route
    const index = Math.floor(random() * waypoints.length)
    const waypoint = { ...waypoints[index]!, ele: edit }
    // Every third edit replaces a record in the same array. The others make a new array: edit 4
    // removes up to four waypoints and adds one, edit 5 only inserts.
    if (edit % 3 === 0) waypoints[index] = waypoint
    else route.waypoints = waypoints.toSpliced(index, edit % 3 === 1 ? edit % 7 : 0, waypoint)
    // Numbers change in place on records that stay the same, so kept batches must take them afresh
    // each time.
    route.waypoints.forEach((moved, place) => (moved.waypointid = place))
    expect(serialize(route)).toBe(expectedText(route))
  }
})

it('writes the texts of controls as the rows show them', () => {
  const route = makeRoute({ points: 300, waypoints: 5, format: 'road_rally' })
  const waypoint = route.waypoints.find(({ show }) => show)!
  waypoint.sectionHeader = { ...getEmptySectionHeader(true), tcStartNumber: '4', tcStart: 'Bivouac' }
  const text = { type: 'Text' as const, eId: 'tc', smartTag: 'tc', text: 'TC ?', x: 0, y: 0 }
  waypoint.notes = { elements: [text, { ...text, smartTag: 'distance_to_next', text: '(1,00)' }] }
  const next = route.waypoints.findIndex(({ show }, index) => show && index > 0)
  // Only the next shown waypoint gets a new record. The text stands on the one before, whose own
  // record is unchanged, and must follow all the same.
  const legs = [1.5, 2.5].map((t_deltaDistance) => {
    route.waypoints[next] = { ...route.waypoints[next]!, t_deltaDistance }
    return /"\(.*\)"/.exec(serialize(route))?.[0]
  })
  expect(legs).toEqual(['"(1,50)"', '"(2,50)"'])
  expect(serialize(route)).toContain('"text": "TC 4\\nBivouac"')
  // The shown text goes into copies of the elements; the route itself keeps its old one.
  expect(text.text).toBe('TC ?')

  // Changed in place after the record with its shown texts was kept, so the number must be carried
  // over to that one.
  waypoint.waypointid = 77
  expect(serialize(route)).toContain('"waypointid": 77')
})

it('writes no picture that has come in and is drawn no more', () => {
  const route = makeRoute({ points: 3 })
  const [filed, added] = ['data:image/png;base64,AAAA', 'data:image/png;base64,BBBB']
  Object.assign(route, { iconAssets: { filed, added }, t_addedAssets: ['added'] })
  // `filed` stays although nothing draws it, because only pictures listed in `t_addedAssets` have
  // to be in use.
  expect(serialize(route)).toBe(expectedText({ ...route, iconAssets: { filed } }))
  const icon = { type: 'Icon' as const, eId: 'own', src: '', assetHash: 'added' }
  route.waypoints[1] = { ...route.waypoints[1]!, notes: { elements: [icon] } }
  expect(serialize(route)).toBe(expectedText(route))
})
