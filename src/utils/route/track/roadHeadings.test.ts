/*
 * Checks which points `withRoadHeadings` leaves beside an entry, on tracks laid out and read back
 * in metres around 0, 0.
 */
import { expect, it } from 'vitest'
import { withRoadHeadings } from './roadHeadings'

/** Metres on the equator. */
const at = (east: number, north = 0, show = false) => ({ lat: north / 111_195, lon: east / 111_195, show })

/** The entry's neighbours, in whole metres. */
function neighbours(track: ReturnType<typeof at>[]) {
  const entries = new Set(track.filter(({ show }) => show))
  const led = withRoadHeadings(track, entries, (position) => ({ ...position, show: false }))
  const entry = led.findIndex(({ show }) => show)
  // Adding 0 turns a rounded -0 into 0, which `toEqual` tells apart.
  return [led[entry - 1], led[entry + 1]].map((point) =>
    [point!.lon, point!.lat].map((degrees) => Math.round(degrees * 111_195) + 0),
  )
}

// In the first row 6.2 m of road lead to (4, 3), so the reach of 25 m ends 18.8 m farther north,
// at 22.
it.each([
  ['a right angle behind it', [at(-30), at(0, 0, true), at(3), at(4, 3), at(4, 60)], [-30, 0, 4, 22]],
  ['a bend farther on', [at(-30), at(0, 0, true), at(8), at(18), at(18, 40)], [-30, 0, 18, 0]],
  ['points far away', [at(-200), at(0, 0, true), at(0, -300)], [-200, 0, 0, -300]],
  ['another entry near it', [at(-30), at(0, 0, true), at(9, 4), at(16, 0, true), at(40)], [-30, 0, 16, 0]],
])('takes the headings of an entry some way along the road: %s', (_, track, expected) =>
  expect(neighbours(track).flat()).toEqual(expected),
)
