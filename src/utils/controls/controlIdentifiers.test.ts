/*
 * Checks the numbering of controls along whole routes and the choice of a place's name. Small
 * builders make waypoints from icons; each route goes through computeControlIdentifiers, and the
 * names it finds are compared as one string in route order. The second test calls the name
 * functions directly, one source of a name after another.
 */
import { expect, test } from 'vitest'
import { withIcons } from '../../../test/fixtures/withIcons'
import type { ControlZone } from '@/model/icons/iconRecord'
import { getEmptySectionHeader } from '@/model/sections'
import type { SectionHeader, Waypoint } from '@/model/types'
import type { EventType } from '@/types/itinerary'
import { computeControlIdentifiers } from './controlIdentifiers'
import { getBaseLocationName, getLocationName } from '../itinerary/locationNames'

/**
 * The smart tag is set beside the GPX tag because controlOptions reads zones only from an icon
 * whose smartTag is 'tc'.
 */
const control = (fields: Partial<Waypoint> = {}, zones: ControlZone[] = []) =>
  withIcons([{ gpx_tags: '<timecontrol/>', smartTag: 'tc', options: { zones } }], fields)
const atZone = () => control({}, [{ type: 'service', direction: 'in' }])
const from = (fields: Partial<SectionHeader>) => ({
  sectionHeader: { ...getEmptySectionHeader(false), ...fields },
})
const start = (fields?: Partial<Waypoint>) => withIcons(['<dss/>'], fields)
const finish = () => withIcons(['<ass/>'])
const neutral = () => withIcons(['<neutralization/>'])
const neutralEnd = (...more: string[]) => withIcons(['<fn/>', ...more], { t_fn: true })

// In the first row a zone control comes before any plain one: the count is 0, the number before it
// is held at 0, and the result is TC0A. The hidden control gets no name and uses up no number, so
// eight waypoints give seven names. In the last row the technical zone silently takes TC1A, which
// leaves TC1B for the next control.
test.each<[string, EventType, Waypoint[], string]>([
  [
    'letters belong to the plain control before them',
    'StageRally',
    [atZone(), control(), control(), atZone(), atZone(), { ...control(), show: false }, control(), atZone()],
    'TC0A TC0 TC1 TC1A TC1B TC2 TC2A',
  ],
  [
    "a header's number is taken over, a compound one for itself",
    'StageRally',
    [control(), control(from({ tcStartNumber: 'TC 5' })), control(), control(from({ tcStartNumber: '5A' }))],
    'TC0 TC5 TC6 TC5A',
  ],
  [
    'a typed name replaces the number in cross country',
    'CrossCountry',
    [control(), control({ safetyData: { customControlId: ' CP ' } }), control()],
    'TC0 CP TC2',
  ],
  [
    'but not in a road rally',
    'StageRally',
    [control(), control({ safetyData: { customControlId: 'CP' } })],
    'TC0 TC1',
  ],
  [
    'stages go on from a typed number',
    'StageRally',
    [start(from({ sSOrdinal: '4' })), finish(), start(), finish(), finish()],
    'DSS4 ASS4 DSS5 ASS5 ASS',
  ],
  [
    'a neutralisation parts a stage',
    'CrossCountry',
    [start(), neutral(), neutralEnd(), finish(), start(), finish()],
    'DSS1A NZ FN ASS1B DSS2 ASS2',
  ],
  [
    'unless the crews restart after it',
    'CrossCountry',
    [start(), neutral(), neutralEnd('<stop_for_restart/>'), finish()],
    'DSS1 NZ FN ASS1',
  ],
  [
    'a stage that opens at a restart goes on counting under a typed name',
    'CrossCountry',
    [
      start(),
      finish(),
      withIcons(['<timecontrol/>', '<stop_for_restart/>'], { safetyData: { dssCustomControlId: 'Restart' } }),
      finish(),
    ],
    'DSS1 ASS1 TC0 ASS2',
  ],
  [
    'the second control of a waypoint takes its letter',
    'StageRally',
    [control(), withIcons(['<timecontrol/>', '<technicalzone/>']), atZone()],
    'TC0 TC1 TC1B',
  ],
])('%s', (_, eventType, waypoints, identifiers) => {
  const found = computeControlIdentifiers(waypoints, eventType)
  // A waypoint without an identifier drops out of the string and leaves no gap. The fixtures need
  // distinct t_uuid values, since the map keeps one name for each.
  expect(waypoints.flatMap(({ t_uuid }) => found.get(t_uuid) ?? []).join(' ')).toBe(identifiers)
})

test('a place is named by what stands closest to it', () => {
  const refuel = withIcons([{ gpx_tags: '<refuel/>', location: 'Oasis' }])
  expect(getBaseLocationName(refuel, 0, 'Refuel')).toBe('Refueling Zone Oasis')
  // A typed name replaces the whole text, the default "Refueling Zone" included, whereas the
  // icon's location is only added to it.
  expect(getBaseLocationName({ ...refuel, safetyData: { postNameRefuel: 'Well' } }, 0, 'Refuel')).toBe('Well')
  expect(getLocationName(control(), 3, 'TC')).toBe('Time Control')
  expect(getLocationName(atZone(), 3, 'TC')).toBe('Time Control SERVICE IN')
  // The zone is added to the name of the time control alone; asked about another action, the same
  // waypoint leaves it out.
  expect(getLocationName(atZone(), 3, 'Regroup')).toBe('Regroup')
  // The index counts from 0, the printed number from 1.
  expect(getBaseLocationName(withIcons([]), 11)).toBe('Waypoint 12')
  expect(getBaseLocationName(withIcons([], { lat: 1, lon: -2 }))).toBe('1.00000, -2.00000')

  const t_sectionHeader = { ...getEmptySectionHeader(true), tcEnd: 'Mill' }
  expect(getBaseLocationName(control({ t_sectionHeader }), 0, 'TC')).toBe('Mill')
  // 'Mill' is still present in t_sectionHeader here, yet the waypoint's own post name is the one
  // returned.
  const own = control({ t_sectionHeader, ...from({ tcStart: '' }), safetyData: { postName: 'Post' } })
  expect(getBaseLocationName(own, 0, 'TC')).toBe('Post')
})
