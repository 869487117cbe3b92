/*
 * Feeds short GPX texts to `overlayWithTracks` and compares the markers and lines that come out,
 * including those of a file that breaks off.
 */
import { expect, it } from 'vitest'
import { overlayWithTracks } from './overlay'

// Positions come out as longitude, latitude. The waypoint without a latitude is dropped along with
// its name, the empty track disappears, and the route becomes a track whose name stays blank.
it('takes tracks, routes and waypoints out of a GPX file', () => {
  const point = (tag: string, lat: number) => `<${tag} lat="${lat}" lon="7"/>`
  const { markers, tracks } = overlayWithTracks(`<x:gpx xmlns:x="x">
    <wpt lat="45" lon="7"><name>Bivouac</name></wpt><wpt lat="none" lon="7"><name>lost</name></wpt>${point('wpt', 46)}
    <trk><name>Day 1</name><trkseg>${point('trkpt', 1)}${point('trkpt', 2)}</trkseg><trkseg>${point('trkpt', 3)}</trkseg></trk>
    <trk><name>Empty</name><trkseg/></trk><rte><name>Route</name>${point('rtept', 4)}</rte></x:gpx>`)
  expect(markers).toEqual([{ position: [7, 45], label: 'Bivouac' }, { position: [7, 46] }])
  const latitudes = tracks.map(({ name, segments }) => [
    name,
    segments.map((line) => line.map(([, lat]) => lat)),
  ])
  expect(latitudes).toEqual([
    ['Day 1', [[1, 2], [3]]],
    ['', [[4]]],
  ])
})

// The text ends within the second point's elevation, yet that point is kept because its position
// stood in the opening tag.
it('keeps the track of a recorder that has lost its power', () => {
  const { tracks, isCut } = overlayWithTracks(
    '<gpx><trk><trkseg><trkpt lat="1" lon="7"/><trkpt lat="2" lon="7"><ele>9',
  )
  expect(isCut).toBe(true)
  expect(tracks[0]?.segments).toEqual([
    [
      [7, 1],
      [7, 2],
    ],
  ])
})
