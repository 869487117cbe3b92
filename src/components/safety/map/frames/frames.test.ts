/*
 * Checks the geometry of the print square and the scale with plain numbers and small fake maps
 * that have only the methods in use.
 */
import type { Map as MapLibreMap } from 'maplibre-gl'
import { expect, test } from 'vitest'
import { guideSquare, isInSquare, printSquare } from './guide'
import { measureScale, reportedScale, zoomsBetween } from './scale'

test('the largest square between the bars is what prints', () => {
  // The bars leave 78 to 470 in height, so the side is 392 and the left edge (800 − 392) / 2 =
  // 204.
  expect(guideSquare(800, 600, 68, 120)).toEqual({ left: 204, top: 78, side: 392 })
  expect(guideSquare(300, 900, 0, 0)).toEqual({ left: 10, top: 310, side: 280 })
  // The top would be at 130 and the bottom at 110, so no square fits.
  expect(guideSquare(800, 200, 120, 80)).toBeUndefined()
  const map = { getCanvas: () => ({ clientWidth: 500, clientHeight: 300 }) } as MapLibreMap
  // A guide of 400 does not fit a height of 300, so the middle square of 300 takes its place.
  expect(printSquare(map, { left: 0, top: 0, side: 400 })).toMatchObject({ left: 100, top: 0, side: 300 })
  expect(printSquare(map, { left: 5, top: 6, side: 200 })).toMatchObject({ left: 5, width: 500 })
})

test('edges count as inside, and a little beyond them where that is wanted', () => {
  const square = { left: 100, top: 100, side: 200 }
  expect(isInSquare({ x: 100, y: 300 }, square)).toBe(true)
  // Three pixels of 200 are 0.015 sides: outside without tolerance, inside with 0.02.
  expect(isInSquare({ x: 97, y: 200 }, square)).toBe(false)
  expect(isInSquare({ x: 97, y: 200 }, square, 0.02)).toBe(true)
})

test('on flat ground the screen shows the scale that the zoom says', () => {
  // The width of the whole world in pixels at zoom 15, with 512 at zoom 0.
  const size = 512 * 2 ** 15
  const middle = { lng: 6, lat: 45 }
  const mercator = (lat: number) => Math.log(Math.tan(Math.PI / 4 + (lat * Math.PI) / 360))
  const map = {
    getCenter: () => middle,
    getZoom: () => 15,
    unproject: ([x, y]: [number, number]) => {
      const north = mercator(middle.lat) + ((300 - y) / size) * 2 * Math.PI
      const lat = (2 * Math.atan(Math.exp(north)) - Math.PI / 2) * (180 / Math.PI)
      return { lng: middle.lng + ((x - 400) / size) * 360, lat }
    },
  } as unknown as MapLibreMap
  const scale = measureScale(map, { left: 200, top: 100, side: 400, width: 800, height: 600 })
  expect(Math.abs(zoomsBetween(scale, reportedScale(map))!)).toBeLessThan(1e-6)
  // Scales that differ sixteenfold give no answer, and `matchScale` then leaves the camera alone.
  expect(zoomsBetween(scale, scale! / 16)).toBeUndefined()
})
