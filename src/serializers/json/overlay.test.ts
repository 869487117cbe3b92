import { expect, it } from 'vitest'
import { catalogue } from '@/model/icons/catalogue'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { overlay } from './overlay'
import { serialize } from './serialize'

it('numbers the entries of a roadbook', () => {
  const { markers, tracks } = overlay(serialize(makeRoute({ points: 10, waypoints: 3 })), catalogue)
  expect(markers.map(({ label }) => label)).toEqual([1, 2, 3])
  expect(tracks[0]!.segments[0]).toHaveLength(10)
})
