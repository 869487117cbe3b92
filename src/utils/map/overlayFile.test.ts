/*
 * Checks how the content of a read file becomes overlays, how their lines are thinned out, and how
 * their colours are made. Four points on a straight slope serve nearly all cases, since thinning
 * such a line must leave just its ends and whatever a marker holds in place.
 */
import { describe, expect, it } from 'vitest'
import type { OverlayPosition } from '@/types/map'
import { generateRandomBrightColor, overlaysOf, simplifyTracks } from './overlayFile'

const line: OverlayPosition[] = [
  [6, 45],
  [6.001, 45.001],
  [6.002, 45.002],
  [6.003, 45.003],
]
const marker = { position: line[1]!, label: 'Fuel' }

describe('a file for the map', () => {
  // Two segments of two points each; an empty name makes the overlay fall back on the file's name
  // and the track's number.
  const track = (name: string) => ({ name, segments: [line.slice(0, 2), line.slice(2)] })

  it('is one overlay for each of several GPX tracks, the first with the waypoints', () => {
    const tracks = [track('A'), track(''), track('C')]
    const overlays = overlaysOf('/x.GPX', 'x.GPX', { markers: [marker], tracks })
    expect(overlays.map(({ filename }) => filename)).toEqual(['A', 'x.GPX (Track 2)', 'C'])
    expect(overlays.map(({ markerCount }) => markerCount)).toEqual([1, 0, 0])
    // One line each, of which the first keeps the point at its waypoint.
    expect(overlays.map(({ tracks }) => tracks.map(({ length }) => length))).toEqual([[3], [2], [2]])
    // The segments are joined, and the unthinned points are kept beside the drawn ones.
    expect(overlays[1]!.originalTracks).toEqual([line])
    expect(overlays[1]!.trackDistance).toBeCloseTo(0.41, 2)
  })

  it('is one overlay otherwise, with the parts of a track apart', () => {
    const content = { markers: [], tracks: [track('A')] }
    expect(overlaysOf('/x.gpx', 'x.gpx', content)).toMatchObject([{ filename: 'x.gpx', trackCount: 2 }])
    const lines = { markers: [], tracks: [track('A'), track('B')] }
    // Several tracks are split up for GPX alone: here two tracks of two segments become four lines
    // of one overlay.
    expect(overlaysOf('/x.kml', 'x.kml', lines)).toMatchObject([{ filename: 'x.kml', trackCount: 4 }])
  })
})

it('gives all points of a track back', () => {
  expect(simplifyTracks([line], [], 1e-5)).toEqual([[line[0], line[3]]])
  // Tolerance 0 turns the thinning off.
  expect(simplifyTracks([line], [], 0)).toEqual([line])
})

it('draws a track on beyond 180 degrees, not back around the earth', () => {
  const across: OverlayPosition[] = [
    [179.97, -17],
    [179.99, -17],
    [-179.99, -16.9],
  ]
  // -179.99 is drawn at -179.99 + 360 = 180.01, next to 179.99.
  const drawn = [across[0], across[1], [expect.closeTo(180.01), -16.9]]
  for (const tolerance of [0, 1e-5]) expect(simplifyTracks([across], [], tolerance)).toEqual([drawn])
})

it('draws bright colours', () => {
  // The numbers are used up in the order hue, saturation, lightness.
  const drawn = (...numbers: number[]) => generateRandomBrightColor(() => numbers.shift()!)
  expect(drawn(0, 0, 0)).toBe('#e61919')
  // Hue 120, saturation 0.80 + 0.19 and lightness 0.50 + 0.14: green is 0.64 + 0.99 * 0.36 =
  // 0.996, or fe, and the others 0.284, or 48.
  expect(drawn(120 / 360, 0.99, 0.99)).toBe('#48fe48')
})
