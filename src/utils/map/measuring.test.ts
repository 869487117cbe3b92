/*
 * Checks two ways of measuring on the map: the running figures along a ruler, and the distances at
 * a place on a route. Both build their points from kilometres turned into degrees, so the expected
 * texts can be read off the input.
 */
import { expect, it } from 'vitest'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Waypoint } from '@/model/types'
import { distancesAt } from './distancesAt'
import { rulerFigures } from './rulerFigures'

/**
 * Degrees to one kilometre of a great circle. For longitudes this holds only at the equator, where
 * the ruler's first leg lies.
 */
const KM = 1 / 111.195

it('sums up the legs of the ruler in the units of the roadbook', () => {
  const points = [
    { lat: 0, lng: 0 },
    { lat: 0, lng: 2 * KM },
    { lat: -1 * KM, lng: 2 * KM },
  ]
  expect(rulerFigures(points, 'metric')).toEqual([
    { total: '2.00 km', leg: '2.00 km', bearing: '90°' },
    { total: '3.00 km', leg: '1.00 km', bearing: '180°' },
  ])
  expect(rulerFigures(points, 'statute')[0]).toEqual({ total: ' (1.24 mi)', leg: '1.24 mi', bearing: '90°' })
  // A single point ends no leg, so there are no figures.
  expect(rulerFigures(points.slice(0, 1), 'metric')).toEqual([])
})

it('reads the printed distances on an entry, and measures beside it', () => {
  const waypoint = (north: number, fields: Partial<Waypoint>) => ({
    ...getEmptyWaypoint(),
    lat: north * KM,
    lon: 0,
    show: true,
    ...fields,
  })
  // Printed distances begin anew behind a reset.
  const route = {
    ...getEmptyRoute(),
    waypoints: [
      waypoint(0, { t_distance: 0, t_partialDistance: 0, t_deltaDistance: 0 }),
      waypoint(10, { t_distance: 10, t_partialDistance: 10, t_deltaDistance: 10, t_reset: true }),
      waypoint(12, { t_distance: 2, t_partialDistance: 2, t_deltaDistance: 2 }),
      waypoint(15, { show: false, t_deltaDistance: 3 }),
      waypoint(16, { t_distance: 6, t_partialDistance: 4, t_deltaDistance: 4, t_ssDistanceCountdown: 1.5 }),
    ],
  }
  const at = (north: number, entry?: number) =>
    Object.values(distancesAt(route, { lat: north * KM, lng: 0 }, entry)).join()
  expect(at(0, 0)).toBe('0.00 km,0.00 km,16.00 km')
  expect(at(12, 2)).toBe('2.00 km,2.00 km,4.00 km')
  expect(at(16, 4)).toBe('6.00 km,4.00 km,1.50 km')
  // Without an entry the track itself is measured, past the reset: 13 km from the start, 1 km
  // since the entry at 12, 3 km to the end at 16.
  expect(at(13)).toBe('13.00 km,1.00 km,3.00 km')
})
