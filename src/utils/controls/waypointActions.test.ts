/*
 * Checks how the icons and zone flags of a waypoint become actions, and how those become itinerary
 * rows. Waypoints are built from short icon specs and read by `getWaypointActions`; the row tests
 * then apply the discipline and the row order to the result. Joined strings are compared, so the
 * order of actions counts as much as their presence.
 */
import { expect, test } from 'vitest'
import { withIcons, type IconSpec } from '../../../test/fixtures/withIcons'
import type { WaypointIcon } from '@/model/types'
import { describeWaypointControls, getWaypointActions, itineraryRowActions } from './waypointActions'
import { getIconWithTimeOption, hasRestartIcon } from './waypointIcons'

const TC = '<timecontrol/>'
/**
 * Listed among the service zone ids, so an icon with this id and no tags at all still reads as a
 * service.
 */
const ASSISTANCE_SERVICE = '0cc28adf-0d6a-4ced-9e6c-afee347867b7'

test.each<[string, IconSpec[], string]>([
  ['nothing', [], 'None'],
  ['a danger', ['<danger>2</danger>'], 'None'],
  ['an assistance, which is no stage finish', ['<assistance/>'], 'Service'],
  ['the exit of a service', ['<serviceout/>'], 'ServiceOut'],
  ['a neutralisation that also ends the stage', ['<ass/>', '<neutralization/>'], 'OpenNeutralization'],
  ['a control before a stage start', [TC, '<dss/>'], 'TC OpenSS'],
  ['a restart, which is a stop', ['<stop_for_restart/>'], 'Stop'],
  ['a service park by its icon alone', [{ id: ASSISTANCE_SERVICE }], 'Service'],
  [
    'a service after a remote one',
    [{ smartTag: 'remote_service' }, { smartTag: 'service' }],
    'RemoteService',
  ],
])('reads %s', (_, icons, actions) => {
  expect(getWaypointActions(withIcons(icons)).join(' ')).toBe(actions)
})

// The marker's type, its tag and the `t_dn` flag all say the same thing; collecting actions in a
// set leaves one.
test('three signs of one neutralisation count once', () => {
  const gpx_tags = "<neutralization open='${open}'>${time}</neutralization>"
  const waypointIcon = { id: 'x', eId: 'x', type: 'sn', gpx_tags } as WaypointIcon
  expect(getWaypointActions(withIcons([], { waypointIcon, t_dn: true }))).toEqual(['OpenNeutralization'])
})

// Rows follow the order of `ROW_ACTIONS`, not that of the icons. Cross country turns Service into
// RemoteService before sorting, which is why it comes after TC there but before it in a road
// rally.
test.each<[IconSpec[], string, string]>([
  [[TC, '<dss/>'], 'OpenSS TC', 'OpenSS TC'],
  [['<assistance/>', { smartTag: 'remote_service' }], 'RemoteService', 'Service RemoteService'],
  [[{ smartTag: 'pc' }, '<stop/>'], '', ''],
  [['<fuel/>', '<ass/>'], 'CloseSS Refuel', 'CloseSS Refuel'],
  [['<assistance/>', '<fuel/>', TC], 'TC RemoteService Refuel', 'Service TC Refuel'],
])('the rows of %j in cross country are "%s", in a road rally "%s"', (icons, crossCountry, roadRally) => {
  const waypoint = withIcons(icons)
  expect(itineraryRowActions(waypoint, 'CrossCountry').join(' ')).toBe(crossCountry)
  expect(itineraryRowActions(waypoint, 'StageRally').join(' ')).toBe(roadRally)
  expect(itineraryRowActions({ ...waypoint, show: false }, 'StageRally')).toEqual([])
})

test('the end of a neutralisation has a row only when nothing else has', () => {
  expect(itineraryRowActions(withIcons([], { t_fn: true }), 'CrossCountry')).toEqual(['CloseNeutralization'])
  // The zone end is now second to TC and loses its row, yet the description still names it because
  // it reads the unfiltered actions.
  const atControl = withIcons([TC], { t_fn: true })
  expect(itineraryRowActions(atControl, 'CrossCountry')).toEqual(['TC'])
  expect(describeWaypointControls(atControl)).toBe('Time Control + Finish Neutralization')
})

test('a zone is timed by an icon that has a time', () => {
  const start = { gpx_tags: '<neutralization/>' }
  const timed = { ...start, options: { time: 600 } }
  // A time of 0 counts as none, so the search passes the first icon and finds the one with 600.
  expect(
    getIconWithTimeOption(withIcons([{ ...start, options: { time: 0 } }, timed]), 'OpenNeutralization'),
  ).toMatchObject(timed)
  expect(getIconWithTimeOption(withIcons([start]), 'OpenNeutralization')).toBeNull()
  // A restart reads as a Stop action, but its 60 is not taken as the time of a stop.
  const restart = withIcons([{ gpx_tags: '<stop_for_restart/>', options: { time: 60 } }])
  expect([hasRestartIcon(restart), getIconWithTimeOption(restart, 'Stop')]).toEqual([true, null])
})
