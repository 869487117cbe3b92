import type { WaypointDrawing } from '../elements'
import type { Waypoint } from '../types'

/** What signs say about the route. The short names are those of the rally devices. */
export interface SignMeaning {
  /** The names of all tags, in lower case: a sign can say more than the fields below. */
  names: ReadonlySet<string>
  /** Start and finish of a selective section. */
  dss: boolean
  ass: boolean
  timecontrol: boolean
  stop: boolean
  /** A stop to wait for the restart after a neutralisation. */
  restart: boolean
  /** The odometer starts again after it. */
  reset: boolean
  fuel: boolean
  assistance: boolean
  /** Start and finish of a speed zone, of a neutralisation, and of a transfer. */
  dz: boolean
  fz: boolean
  dn: boolean
  fn: boolean
  dt: boolean
  ft: boolean
  /** Level of the worst danger; 0 for none. */
  danger: 0 | 1 | 2 | 3
  danger2: boolean
  /** The speed to keep from here on; null keeps the one in force. */
  speed: number | null
  /** It names a time that the author sets. */
  takesTime: boolean
}

/** A tag's whole name, after a prefix such as "openrally:", and the text that it encloses. */
const TAG = /<\s*(?:[a-z]+:)?([\w.-]+)(?:[\s+|/][^>]*)?>([^<]*)/gi

function read(text: string): SignMeaning {
  const tags = Array.from(text.matchAll(TAG), ([, name, value]) => ({ name: name!.toLowerCase(), value }))
  const names = new Set(tags.map(({ name }) => name))
  const valuesOf = (wanted: string) => tags.flatMap(({ name, value }) => (name === wanted ? value! : []))
  const dangers = valuesOf('danger').map((value) => value[0])
  const speed = valuesOf('speed').find((value) => /^\d/.test(value))
  return {
    names,
    dss: names.has('dss'),
    ass: names.has('ass'),
    timecontrol: names.has('timecontrol'),
    stop: names.has('stop'),
    restart: names.has('stop_for_restart') || names.has('waiting_for_restart'),
    reset: names.has('reset'),
    fuel: names.has('fuel'),
    assistance: names.has('assistance'),
    dz: names.has('dz'),
    fz: names.has('fz'),
    dn: names.has('neutralization') || names.has('dn'),
    fn: names.has('fn'),
    dt: names.has('dt'),
    ft: names.has('ft'),
    danger: dangers.includes('3') ? 3 : dangers.includes('2') ? 2 : dangers.length ? 1 : 0,
    danger2: dangers.includes('2'),
    speed: speed === undefined ? null : Number.parseInt(speed, 10),
    takesTime: text.includes('${time}'),
  }
}

const NOTHING = read('')
const meanings = new Map<string, SignMeaning>()

/**
 * What a sign's GPX tags say. They are templates of the catalogue, so a route repeats a few texts over and
 * over, and each is read once.
 */
export function signMeaning(gpxTags: string | undefined): SignMeaning {
  if (!gpxTags) return NOTHING
  let meaning = meanings.get(gpxTags)
  if (!meaning) meanings.set(gpxTags, (meaning = read(gpxTags)))
  return meaning
}

function tagsIn(drawing: WaypointDrawing | undefined): string {
  let text = ''
  for (const element of drawing?.elements ?? [])
    if (element.type === 'Icon' && element.gpx_tags) text += `,${element.gpx_tags}`
  return text
}

/** What all signs of a waypoint say together: those of its notes and its tulip, and its own. */
export function waypointMeaning({
  notes,
  tulip,
  waypointIcon,
}: Pick<Waypoint, 'tulip' | 'notes' | 'waypointIcon'>): SignMeaning {
  const text = tagsIn(notes) + tagsIn(tulip)
  const own = waypointIcon?.gpx_tags
  return signMeaning(own ? `${text},${own}` : text)
}
