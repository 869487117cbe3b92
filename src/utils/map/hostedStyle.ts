import { validateStyleMin, type StyleSpecification } from '@maplibre/maplibre-gl-style-spec'

export type HostedStyle = StyleSpecification

/** Where the hosted styles and all that they name are kept. */
export interface StyleHost {
  /** Without a slash at the end. */
  server: string
  token: string
}

const SCHEME = 'mapbox://'

/** The web address behind one of the hosted styles' own addresses; any other is returned as it is. */
export function resolveHostedAddress(address: string, { server, token }: StyleHost): string {
  if (!address.startsWith(SCHEME)) return address
  const [path = '', query] = address.slice(SCHEME.length).split('?')
  const sprite = /^sprites\/([^@.]+)(.*)$/.exec(path)
  const place = sprite
    ? `styles/v1/${sprite[1]}/sprite${sprite[2]}`
    : /^(styles|fonts)\//.test(path)
      ? path.replace('/', '/v1/')
      : `v4/${path}.json`
  const search = new URLSearchParams(query)
  if (place.startsWith('v4/')) search.set('secure', '')
  search.set('access_token', token)
  return `${server}/${place}?${search}`
}

/** "layers[12].paint.line-width[3]: …" or "layers[12].filter[2][1][0]: …" */
const FAULT =
  /^(?:layers\[(\d+)\](?:\.(paint|layout)\.([\w-]+)|\.filter((?:\[\d+\])+))?|sources\.([^.:]+)(?:\.([\w-]+))?)/

/** The operators that take conditions, with the first argument that may be one. */
const TAKES_CONDITIONS: Partial<Record<string, number>> = { all: 1, any: 1, case: 1, step: 2, match: 2 }

/** Has the condition always hold in which something unknown stands. False where that is the whole filter. */
function openFilter(filter: unknown, path: readonly number[]): boolean {
  const holders = [filter as unknown[]]
  for (const index of path.slice(0, -1)) holders.push(holders.at(-1)![index] as unknown[])
  const depth = path.findLastIndex((index, at) => {
    const [operator] = holders[at]!
    return index >= (TAKES_CONDITIONS[String(operator)] ?? Infinity) && holders[at]![index] !== true
  })
  if (depth < 0) return false
  holders[depth]![path[depth]!] = true
  return true
}

/** Each look at a style names the first fault of every filter. */
const MOST_LOOKS = 20

/**
 * Leaves out what this renderer does not know, such as a sky among the layers: it would refuse the whole style. A
 * layer stays for as much of it as is known.
 */
export function withoutUnknownParts(given: HostedStyle): HostedStyle {
  const { version, sources, sprite, glyphs, layers } = structuredClone(given)
  const style = { version, sources, layers, ...(sprite && { sprite }), ...(glyphs && { glyphs }) }
  for (let look = 1; look <= MOST_LOOKS; look++) {
    const faults = validateStyleMin(style)
    if (!faults.length) break
    const dropped = new Set<number>()
    for (const { message } of faults) {
      const [, index, group, property, path, source, option] = FAULT.exec(message) ?? []
      const layer = style.layers[Number(index)] as Record<string, unknown> | undefined
      if (layer && group && property) delete (layer[group] as Record<string, unknown>)[property]
      else if (layer && path && look < MOST_LOOKS) {
        const steps = [...path.matchAll(/\d+/g)].map(Number)
        if (!openFilter(layer.filter, steps)) delete layer.filter
      } else if (layer) dropped.add(Number(index))
      else if (source && option) delete style.sources[source]?.[option as never]
    }
    style.layers = style.layers.filter((_, index) => !dropped.has(index))
  }
  style.layers = style.layers.filter((layer) => !('source' in layer) || layer.source in style.sources)
  return style
}

const IMAGERY = 'mapbox://mapbox.satellite'

/** Draws the satellite layer of a hosted style from other tiles. */
export function withOtherImagery(
  given: HostedStyle,
  tiles: string,
  maxzoom: number,
  attribution: string,
): HostedStyle {
  const layers = given.layers.map((layer) =>
    layer.id === 'satellite' ? { ...layer, source: 'raster-tiles' } : layer,
  ) as HostedStyle['layers']
  if (!layers.some(({ id }) => id === 'satellite')) throw new Error('unable to patch Mapbox layer')
  const { [IMAGERY]: _, ...sources } = given.sources
  const imagery = { type: 'raster' as const, tiles: [tiles], tileSize: 256, maxzoom, attribution }
  return { ...given, layers, sources: { ...sources, 'raster-tiles': imagery } }
}

/** Layers of roads, also of their names; "country-label" is none of them. */
const DIGITAL_ROAD_LAYER_RE = /(^|[-_])(road|street|bridge|tunnel|motorway)/
const DIGITAL_ROADS_FULL_ZOOM_START = 16
const MAX_STYLE_ZOOM = 24

/** Ends the roads where the deepest zooms begin, so that the imagery is seen there, or draws them all the way down. */
export function withRoadsUntil(given: HostedStyle, onFullZoom: boolean): HostedStyle {
  const layers = given.layers.flatMap((layer) => {
    if (!DIGITAL_ROAD_LAYER_RE.test(layer.id)) return [layer]
    const { minzoom = 0, maxzoom } = layer
    if (onFullZoom) return [maxzoom === undefined ? layer : { ...layer, maxzoom: MAX_STYLE_ZOOM }]
    const cap = Math.min(maxzoom ?? MAX_STYLE_ZOOM, DIGITAL_ROADS_FULL_ZOOM_START)
    return minzoom < cap ? [{ ...layer, maxzoom: cap }] : []
  })
  return { ...given, layers }
}

const NAME = /^name(_[\w-]+)?$/

function speaking(value: unknown, name: unknown[]): unknown {
  if (typeof value === 'string')
    return value.replace(/^\{name(_[\w-]+)?\}$/, '') === '' && value ? name : value
  if (!Array.isArray(value)) return value
  if (value[0] === 'get' && NAME.test(String(value[1]))) return name
  return value.map((part) => speaking(part, name))
}

/** Names the places on the map in a language, where it has such names. */
export function withLabelsIn(given: HostedStyle, language: string): HostedStyle {
  const name = ['coalesce', ['get', `name_${language}`], ['get', 'name']]
  const layers = given.layers.map((layer) => {
    if (layer.type !== 'symbol' || !layer.layout?.['text-field']) return layer
    const text = speaking(layer.layout['text-field'], name) as string
    return { ...layer, layout: { ...layer.layout, 'text-field': text } }
  })
  return { ...given, layers }
}
