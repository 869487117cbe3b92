/*
 * Checks how a hosted map style is made fit for another renderer. Addresses in the host's own
 * scheme become web addresses with the token, and parts the renderer doesn't know are taken out.
 * Further steps limit the roads' zooms, exchange the satellite imagery and change the language of
 * labels. Most tests start from one shared style, so each function has to return a changed copy
 * and leave its input alone.
 */
import { expect, test } from 'vitest'
import {
  resolveHostedAddress,
  withLabelsIn,
  withOtherImagery,
  withoutUnknownParts,
  withRoadsUntil,
  type HostedStyle,
} from './hostedStyle'

const host = { server: 'https://api.test', token: 'key' }

// In a sprite's address the density and file ending move behind the added /sprite, and several
// tilesets joined by a comma stay one request.
test.each([
  ['mapbox://styles/maker/roads', '/styles/v1/maker/roads?access_token=key'],
  ['mapbox://sprites/maker/roads@2x.png', '/styles/v1/maker/roads/sprite@2x.png?access_token=key'],
  ['mapbox://fonts/maker/Sans%20Bold/0-255.pbf', '/fonts/v1/maker/Sans%20Bold/0-255.pbf?access_token=key'],
  ['mapbox://mapbox.terrain,maker.roads', '/v4/mapbox.terrain,maker.roads.json?secure=&access_token=key'],
])('%s is found on the web', (address, found) => {
  expect(resolveHostedAddress(address, host)).toBe(host.server + found)
})

test('the token goes to no other server', () => {
  expect(resolveHostedAddress('https://tiles.test/1/2/3.png', host)).toBe('https://tiles.test/1/2/3.png')
})

/** As the makers' server sends it. */
const style = {
  version: 8,
  name: 'Roads',
  owner: 'maker',
  fog: { range: [1, 2] },
  projection: { name: 'globe' },
  sources: {
    composite: { type: 'vector', url: 'mapbox://maker.roads' },
    'mapbox://mapbox.satellite': { type: 'raster', url: 'mapbox://mapbox.satellite', tileSize: 256 },
  },
  layers: [
    { id: 'sky', type: 'sky', paint: { 'sky-type': 'atmosphere' } },
    { id: 'satellite', type: 'raster', source: 'mapbox://mapbox.satellite' },
    {
      id: 'road-primary',
      type: 'line',
      source: 'composite',
      'source-layer': 'road',
      minzoom: 5,
      slot: 'middle',
      paint: { 'line-width': 2, 'line-emissive-strength': 1 },
    },
    { id: 'bridge-street', type: 'line', source: 'composite', 'source-layer': 'road', maxzoom: 14 },
    { id: 'road-oneway-arrow', type: 'line', source: 'composite', 'source-layer': 'road', minzoom: 16 },
    {
      id: 'country-label',
      type: 'symbol',
      source: 'composite',
      'source-layer': 'place',
      layout: { 'text-field': ['coalesce', ['get', 'name_en'], ['get', 'name']] },
    },
  ],
} as unknown as HostedStyle

/**
 * Keyed by layer id, so that a layer that was dropped shows as a missing key, and an unset limit
 * as undefined.
 */
const rangesOf = ({ layers }: HostedStyle) =>
  Object.fromEntries(layers.map(({ id, minzoom, maxzoom }) => [id, [minzoom, maxzoom]]))

test('what this renderer does not know is left out, and nothing else', () => {
  const known = withoutUnknownParts(style)
  expect(known.layers.map(({ id }) => id)).toEqual([
    'satellite',
    'road-primary',
    'bridge-street',
    'road-oneway-arrow',
    'country-label',
  ])
  expect(known.layers[1]).toMatchObject({ paint: { 'line-width': 2 } })
  // Searching the whole text also finds leftovers at the top level or deep inside a layer's paint.
  expect(JSON.stringify(known)).not.toMatch(/emissive|fog|globe|sky/)
})

// The smallest condition around the unknown part becomes true. A negation is replaced as a whole:
// turning only its inside into true would make it false and could hide features. If nothing of the
// filter remains, it is removed.
test.each([
  [
    [
      'all',
      ['==', ['get', 'class'], 'city'],
      ['step', ['zoom'], true, 9, ['<', ['distance-from-center'], 1]],
    ],
    ['all', ['==', ['get', 'class'], 'city'], ['step', ['zoom'], true, 9, true]],
  ],
  [
    ['all', ['config', 'labels'], ['has', 'name'], ['any', ['has', 'ref'], ['!', ['measure-light', 'b']]]],
    ['all', true, ['has', 'name'], ['any', ['has', 'ref'], true]],
  ],
  [['<', ['distance-from-center'], 1], undefined],
])('a layer whose filter asks for something unknown is drawn by the rest of it: %j', (filter, known) => {
  const names = { id: 'names', type: 'symbol', source: 'composite', 'source-layer': 'place', filter }
  const { layers } = withoutUnknownParts({ ...style, layers: [names] } as unknown as HostedStyle)
  expect(layers).toMatchObject([{ id: 'names' }])
  // Compared on its own, as the match above would pass with any filter.
  expect((layers[0] as { filter?: unknown }).filter).toEqual(known)
})

test('roads end where the deepest zooms begin, or go on to the last', () => {
  // With the limit at 16, a road without an end gets one and an earlier end at 14 stays. The
  // arrows begin at 16, so no zoom would be left for them and the layer goes. Labels come from
  // another source layer and keep their range.
  const capped = rangesOf(withRoadsUntil(style, false))
  expect(capped).toMatchObject({ 'road-primary': [5, 16], 'bridge-street': [undefined, 14] })
  expect(capped).not.toHaveProperty('road-oneway-arrow')
  expect(capped['country-label']).toEqual([undefined, undefined])
  // Here the end at 14 is raised to 24, while a road without an end needs no change.
  const full = rangesOf(withRoadsUntil(style, true))
  expect(full).toMatchObject({ 'road-primary': [5, undefined], 'bridge-street': [undefined, 24] })
})

test('the satellite layer draws other imagery; a style without one is refused', () => {
  // The old imagery's source goes too, and the layer keeps its place in the order, so roads and
  // labels are still drawn above it.
  const patched = withOtherImagery(style, 'https://tiles.test/{z}', 20, '© Others')
  expect(Object.keys(patched.sources)).toEqual(['composite', 'raster-tiles'])
  expect(patched.layers[1]).toMatchObject({ id: 'satellite', source: 'raster-tiles' })
  expect(() => withOtherImagery({ ...style, layers: [] }, '', 20, '')).toThrow()
})

test('places are named in the map’s language, else as they call themselves', () => {
  const label = withLabelsIn(style, 'fr').layers.at(-1)
  // The plain name has to stay as the second choice, or places without a French name would lose
  // their label.
  expect(JSON.stringify(label)).toContain('["coalesce",["get","name_fr"],["get","name"]]')
  expect(JSON.stringify(label)).not.toContain('name_en')
})
