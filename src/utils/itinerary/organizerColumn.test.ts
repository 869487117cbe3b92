/*
 * Checks the column that a marshal reads at a waypoint: start or due time, speed box and heading.
 * A helper builds one small route, derives its stage facts together with a single editable speed
 * row, and returns the column of the entry asked for. The last test leaves the column out and
 * checks only which row sets the speed.
 */
import { expect, test } from 'vitest'
import type { Format, Waypoint } from '@/model/types'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { withIcons } from '../../../test/fixtures/withIcons'
import { createItineraryRow } from './itineraryRow'
import { organizerColumn, speedRowOf } from './organizerColumn'
import { stageFacts } from './stageFacts'

const opening = withIcons([{ gpx_tags: '<neutralization/>', options: { time: 45 * 60 } }]).notes

/** Entries at 0, 10, 15, 20 and twice at 30 km, neutralised for 45 minutes from the second to the fourth. */
function column(format: Format, index: number, fields = {}) {
  const at = (km: number, before: number, own: Partial<Waypoint> = {}): [number, Partial<Waypoint>] => [
    km,
    { t_uuid: `${km}`, t_distance: km, t_partialDistance: km - before, t_cap: 12.4, ...own },
  ]
  // Distances double as ids, so the second entry at 30 km needs one of its own to stay apart from
  // the first, which the editable row points to.
  const route = routeNorth(format, [
    at(0, 0),
    at(10, 0, { notes: opening }),
    at(15, 10),
    at(20, 15, { t_fn: true }),
    at(30, 20, { t_cap: -1 }),
    at(30, 30, { t_uuid: 'parc fermé', t_cap: -1 }),
  ])
  const editable = createItineraryRow('r', 'Liaison', 'control', '30', { isSpeedEditable: true })
  return organizerColumn(route.waypoints[index]!, stageFacts({ ...route, ...fields }, [editable]))
}

test('a row tells when the stage starts, and then when the first vehicle is due', () => {
  expect(column('cross_country', 0)).toMatchObject({ isStageStart: true, time: '07:00', cap: '12' })
  expect(column('cross_country', 0, { stageStartTime: '08:30:00' }).time).toBe('08:30')
  // At 60 km/h the zone is reached at 07:10. Half its length takes half of the 45 minutes, so
  // 07:32:30 is shown as 07:33.
  expect(column('cross_country', 2)).toMatchObject({ isStageStart: false, time: '07:33' })
  expect(column('cross_country', 3).time).toBe('07:55')
  // The first entry would not do here: it returns the start text cut to five characters, without
  // working out a time.
  expect(column('cross_country', 3, { stageStartTime: 'abc' }).time).toBeNull()
})

test('a neutralisation shows its time, a cross-country control its speed', () => {
  const neutral = { header: 'NEUTRAL', text: '45 MIN', isEditable: false }
  expect(column('road_rally', 2).speed).toEqual(neutral)
  expect(column('road_rally', 4).speed).toBeUndefined()
  expect(column('cross_country', 4)).toMatchObject({
    speed: { header: 'AVG SPEED', text: '60KM/H', isEditable: true },
    cap: '---',
  })
  // No editable row belongs to this entry, so it has no speed box even in cross-country.
  expect(column('cross_country', 0).speed).toBeUndefined()
})

test('where a stage starts at the finish of another, the speed that is set is the one that shows', () => {
  const row = (rowType: 'ass' | 'dss') =>
    createItineraryRow(rowType, 'SS', rowType, '30', { isSpeedEditable: true })
  const stage = stageFacts(routeNorth('cross_country', []), [row('ass'), row('dss')])
  expect(speedRowOf(stage, '30')?.rowType).toBe('dss')
})
