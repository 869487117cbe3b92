/*
 * Compares the text for tracking devices with exact expected lines, in both the legacy and the
 * unik4 format. The waypoints come from one helper, whose fields a case can override.
 */
import { expect, it } from 'vitest'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Waypoint, WaypointIcon } from '@/model/types'
import { serialize, toErtf } from './ertf'

function control(gpx_tags: string, fields: Partial<Waypoint> = {}): Waypoint {
  const waypointIcon = { id: '', name: '', src: '', eId: '', gpx_tags } as WaypointIcon
  return {
    ...getEmptyWaypoint(),
    show: true,
    t_distance: 12.3456,
    t_controlOrdinal: 4,
    waypointIcon,
    ...fields,
  }
}

// The first two rows carry two tags each to pin the precedence: legacy takes wpm before wpv, unik4
// the reverse. The distance 12.3456 is cut, not rounded, to 12 in the name and 12345 in the
// odometer.
it.each([
  ['<wpm/>,<wpv/>', '12X30,000;S;7X0,000;E', 'K12M', 'WPV'],
  ["<fn open='1'/>,<fz open='1'/>", '12X30,000;S;7X0,000;E', 'FZ12', 'FZ'],
  ['<openrally:ass/>', '12X30,000;S;7X0,000;E', 'ASS', 'ASS'],
  ['<assistance/>', '', '', ''],
])('writes %s for both kinds of tracker', (tags, position, name, type) => {
  const route = getEmptyRoute()
  route.waypoints = [control(tags, { lat: -12.5, lon: 7 })]
  expect(serialize(route)).toBe(name && `${name};${position};12345\n`)
  const line = type && `WPT4;${type};-12,50000;7,00000;12345\n`
  expect(serialize(route, 'unik4')).toBe(`Name;Type;Latitude;Longitude;Odometer\n${line}`)
})

it('carries minutes that round up into the degrees', () => {
  // The minutes come to 59.99999994, which three decimals alone would show as 60,000.
  expect(toErtf(40.999999999, 'N', 'S')).toBe('41X0,000;N')
  expect(toErtf(0, 'N', 'S')).toBe('0X0,000;S')
})

it('counts controls of the notes on from those with a number', () => {
  const route = getEmptyRoute()
  const inNotes = { t_controlOrdinal: undefined }
  // The last number present is 4, so the two without one become 5 and 6 in route order.
  route.waypoints = [control('<wpm/>', inNotes), control('<wpm/>'), control('<wpm/>', inNotes)]
  const names = serialize(route, 'unik4').match(/^WPT\d*/gm)
  expect(names).toEqual(['WPT5', 'WPT4', 'WPT6'])
})
