/*
 * Checks on a made-up drive with two halts that each knot of points shrinks to one.
 */
import { expect, it } from 'vitest'
import { withoutHalts } from './halts'

/** Metres on the equator. */
const at = (east: number, north = 0) => ({ lat: north / 111_195, lon: east / 111_195 })

it('takes a halt for the waypoint that was noted there, or for one point', () => {
  const drive = (from: number) => Array.from({ length: 5 }, (_, index) => at(from + 8 * index))
  const drift = (east: number) => Array.from({ length: 30 }, (_, s) => at(east + (s % 3), 3 * Math.sin(s)))
  const track = [...drive(0), ...drift(40), ...drive(48), ...drift(88), ...drive(96)]
  const noted = track[20]!
  const left = withoutHalts(track, (point) => point === noted)
  // Each halt also takes in the first point of the drive after it, 7 m from the mean and so within
  // 8 m: 5 + 4 + 4 driven points and one for each halt make 15.
  expect(left).toHaveLength(15)
  expect(left[5]).toBe(noted)
})
