/*
 * Pins down how a control's zones are chosen, printed, exported as markers and turned into holds.
 * The cases build zones by hand and call the functions directly, with no waypoint or icon around
 * them.
 */
import { expect, test } from 'vitest'
import type { ControlZone, ZoneType } from '@/model/icons/iconRecord'
import {
  controlOpensSection,
  controlZoneMarkers,
  controlZonesLabel,
  controlZonesStacked,
  setZoneDirection,
} from './controlZones'
import { regulationHoldMinutes, zoneTimeSuggestions } from './zoneHolds'

const zone = (type: ZoneType, direction: 'in' | 'out', label?: string): ControlZone => ({
  type,
  direction,
  ...(label === undefined ? {} : { label }),
})

test('a control is the entrance of one zone and the exit of one', () => {
  const stored = [zone('tfz', 'in'), zone('regroup', 'out')]
  // The new entrance pushes out the stored tyre zone, also an entrance; the regroup exit stays.
  expect(setZoneDirection(stored, 'service', 'in')).toEqual([zone('regroup', 'out'), zone('service', 'in')])
  expect(setZoneDirection([zone('regroup', 'out')], 'regroup', 'out')).toEqual([])
  // Switching a zone to its other end keeps the label typed for it.
  expect(setZoneDirection([zone('regroup', 'out', 'Yard')], 'regroup', 'in')).toEqual([
    zone('regroup', 'in', 'Yard'),
  ])
})

// The second row has no stored answer, which counts as yes; in the first and last rows a stored
// yes changes nothing.
test.each([
  [[zone('service', 'out')], true, false],
  [[zone('regroup', 'out')], undefined, true],
  [[zone('regroup', 'out')], false, false],
  [[zone('regroup', 'in')], true, false],
])('only a regroup exit opens a section (%#)', (zones, opensSection, opens) => {
  expect(controlOpensSection({ zones, opensSection })).toBe(opens)
})

test('zones print their word or the venue, and nothing without either', () => {
  // The cast lets in a type that ZONE_WORDS has no entry for.
  const unknown = { type: 'paddock', direction: 'in' } as unknown as ControlZone
  const zones = [zone('technical', 'out'), zone('custom', 'in', '  '), unknown, zone('service', 'in')]
  expect(controlZonesLabel(zones)).toBe('TECHNICAL ZONE OUT / SERVICE IN')
  expect(controlZonesStacked(zones)).toBe('TECHNICAL ZONE OUT\nSERVICE IN')
  expect(controlZonesLabel([zone('custom', 'out', ' Quay ')])).toBe('Quay OUT')
  // A remote service has a printed word but no marker stem, so it is missing here.
  expect(controlZoneMarkers([...zones, zone('remote_service', 'out')])).toEqual([
    'technical_zone_out',
    'service_in',
  ])
})

test('only exits hold the crews, the longer hold winning', () => {
  expect(regulationHoldMinutes([zone('service', 'in')])).toBeNull()
  expect(regulationHoldMinutes([zone('regroup', 'out')])).toBeNull()
  // The technical zone comes first, yet the service's longer hold is returned.
  expect(regulationHoldMinutes([zone('technical', 'out'), zone('service', 'out')])).toBe(30)
  const offered = zoneTimeSuggestions([zone('service', 'out'), zone('technical', 'out')])
  expect(offered.map(({ minutes }) => minutes)).toEqual([15, 30, 45, 10, 3])
})
