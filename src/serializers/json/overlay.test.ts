/*
 * Checks that entries count from 1 and that the track holds each of the ten points.
 */
import { expect, it } from 'vitest'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { overlay } from './overlay'

it('numbers the entries of a roadbook', () => {
  const { markers, tracks } = overlay(makeRoute({ points: 10, waypoints: 3 }))
  expect(markers.map(({ label }) => label)).toEqual([1, 2, 3])
  expect(tracks[0]!.segments[0]).toHaveLength(10)
})
