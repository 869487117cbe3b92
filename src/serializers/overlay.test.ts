/*
 * Checks the overlay readers on small inline documents and a generated route. The expected values
 * show that positions come out with the longitude first, that unreadable points drop out and in
 * which order the lines follow.
 */
import { expect, it } from 'vitest'
import { makeRoute } from '../../test/fixtures/makeRoute'
import { readGpxOverlay, readKmlOverlay, roadbookOverlay } from './overlay'

it('takes tracks, routes and waypoints out of a GPX file', () => {
  const point = (tag: string, lat: number) => `<${tag} lat="${lat}" lon="7"/>`
  // The root has a namespace prefix and its children have none, yet both must be recognised. The
  // name "lost" must not end up on the marker before it.
  const { markers, tracks } = readGpxOverlay(`<x:gpx xmlns:x="x">
    <wpt lat="45" lon="7"><name>Bivouac</name></wpt><wpt lat="none" lon="7"><name>lost</name></wpt>${point('wpt', 46)}
    <trk><name>Day 1</name><trkseg>${point('trkpt', 1)}${point('trkpt', 2)}</trkseg><trkseg>${point('trkpt', 3)}</trkseg></trk>
    <trk><name>Empty</name><trkseg/></trk><rte><name>Route</name>${point('rtept', 4)}</rte></x:gpx>`)
  expect(markers).toEqual([{ position: [7, 45], label: 'Bivouac' }, { position: [7, 46] }])
  const latitudes = tracks.map(({ name, segments }) => [
    name,
    segments.map((line) => line.map(([, lat]) => lat)),
  ])
  // The track with an empty segment is gone, and the route comes without its name.
  expect(latitudes).toEqual([
    ['Day 1', [[1, 2], [3]]],
    ['', [[4]]],
  ])
})

it('takes lines, outlines and a number of points out of a KML document', () => {
  // The piece "x,y" is no position and must be passed over without breaking the line.
  const line = (tag: string, lat: number) =>
    `<${tag}><coordinates> 7,${lat},300 x,y 7,${lat + 1} </coordinates></${tag}>`
  const place = (name: string) =>
    `<Placemark><name>${name}</name><Point><coordinates>7,45</coordinates></Point></Placemark>`
  // Four points stand against a limit of three.
  const { markers, tracks } = readKmlOverlay(
    `<kml>${place('a &amp; b')}<Placemark><Polygon>${line('LinearRing', 1)}</Polygon></Placemark>
    <Placemark><name>Track</name>${line('LineString', 3)}</Placemark>${place('').repeat(3)}</kml>`,
    3,
  )
  expect(markers).toEqual([
    { position: [7, 45], label: 'a & b' },
    { position: [7, 45] },
    { position: [7, 45] },
  ])
  // The line comes before the outline, although the polygon stands first in the document.
  expect(tracks.map(({ segments }) => segments[0]![0])).toEqual([
    [7, 3],
    [7, 1],
  ])
})

it('numbers the entries of a roadbook', () => {
  const { markers, tracks } = roadbookOverlay(makeRoute({ points: 10, waypoints: 3 }))
  expect(markers.map(({ label }) => label)).toEqual([1, 2, 3])
  expect(tracks[0]!.segments[0]).toHaveLength(10)
})
