import { expect, it } from 'vitest'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { distancesAt } from './distancesAt'
import { rulerFigures } from './rulerFigures'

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
  expect(rulerFigures(points.slice(0, 1), 'metric')).toEqual([])
})

it('reads the printed distances on an entry, and measures beside it', () => {
  const route = makeRoute({ points: 50, waypoints: 5 })
  const index = route.waypoints.findIndex(({ show }, i) => show && i > 0)
  const entry = Object.assign(route.waypoints[index]!, { t_distance: 12.3, t_partialDistance: 4.56 })
  route.t_totalDistance = 20
  const at = (north: number) => distancesAt(route, index, { lat: entry.lat + north, lng: entry.lon })
  expect(at(0)).toEqual({ fromStart: '12.30 km', fromPrevious: '4.56 km', toFinish: '7.70 km' })
  entry.t_ssDistanceCountdown = 1.5
  expect(at(0)!.toFinish).toBe('1.50 km')
  expect(at(0.0001)!.fromStart).not.toBe('12.30 km')
})
