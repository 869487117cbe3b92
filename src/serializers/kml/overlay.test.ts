/*
 * Checks on one document what `overlay` draws from it: labels, the marker limit and the order of
 * the tracks.
 */
import { expect, it } from 'vitest'
import { overlay } from './overlay'

it('takes lines, outlines and a number of points out of a KML document', () => {
  const line = (tag: string, lat: number) =>
    `<${tag}><coordinates> 7,${lat},300 x,y 7,${lat + 1} </coordinates></${tag}>`
  const place = (name: string) =>
    `<Placemark><name>${name}</name><Point><coordinates>7,45</coordinates></Point></Placemark>`
  const source = `<kml>${place('a &amp; b')}<Placemark><Polygon>${line('LinearRing', 1)}</Polygon></Placemark>
    <Placemark><name>Track</name>${line('LineString', 3)}</Placemark>
    <gx:Track><gx:coord>7 5 300</gx:coord></gx:Track>${place('').repeat(3)}</kml>`
  // The document has four pins, so a limit of 3 cuts one off, while 0 lets all four through.
  const { markers, tracks } = overlay(source, 3)
  expect(markers).toEqual([
    { position: [7, 45], label: 'a & b' },
    { position: [7, 45] },
    { position: [7, 45] },
  ])
  expect(overlay(source, 0).markers).toHaveLength(4)
  // The outline at latitude 1 comes first in the source but last here, since outlines follow lines
  // and recordings.
  expect(tracks.map(({ segments }) => segments[0]![0])).toEqual([
    [7, 3],
    [7, 5],
    [7, 1],
  ])
})
