/*
 * Checks that readMessage copies known fields only and refuses malformed messages.
 */
import { expect, it } from 'vitest'
import { readMessage } from './messages'

// NaN fails because no comparison with it holds; 'open' is refused because only the page sends it.
it.each([
  [
    { kind: 'moved', lat: 45, lng: -7, more: 1 },
    { kind: 'moved', lat: 45, lng: -7 },
  ],
  [
    { kind: 'turned', heading: -90, pitch: 5 },
    { kind: 'turned', heading: -90 },
  ],
  [{ kind: 'moved', lat: NaN, lng: 0 }, undefined],
  [{ kind: 'moved', lat: '45', lng: 0 }, undefined],
  [{ kind: 'turned', heading: 1e9 }, undefined],
  [{ kind: 'open' }, undefined],
  [null, undefined],
])('takes from the panorama what the map can follow: %j', (data, message) => {
  expect(readMessage(data)).toEqual(message)
})
