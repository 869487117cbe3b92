import type { WaypointDrawing } from '../../../model/elements'
import { collectGpxTags, hasTag } from '../../../model/gpxTags'
import type { Waypoint } from '../../../model/types'

/** What the GPX tags of a waypoint's icons say about the route. */
export interface IconTags {
  dss: boolean
  ass: boolean
  reset: boolean
  fuel: boolean
  timecontrol: boolean
  dz: boolean
  fz: boolean
  /** Start and finish of a neutralisation, then of a transfer. */
  dn: boolean
  fn: boolean
  dt: boolean
  ft: boolean
  /** Level of the worst danger; 0 for none. */
  danger: 0 | 1 | 2 | 3
  danger2: boolean
  /** The speed to keep from here on; null keeps the one in force. */
  speed: number | null
}

function read(tags: readonly string[]): IconTags {
  const danger2 = hasTag(tags, 'danger', '2')
  const danger3 = hasTag(tags, 'danger', '3')
  const speeds = tags.flatMap((tag) => /speed[/s]*>(\d+)/.exec(tag)?.[1] ?? [])
  return {
    dss: hasTag(tags, 'dss'),
    ass: hasTag(tags, 'ass'),
    reset: hasTag(tags, 'reset'),
    fuel: hasTag(tags, 'fuel'),
    timecontrol: hasTag(tags, 'timecontrol'),
    dz: hasTag(tags, 'dz'),
    fz: hasTag(tags, 'fz'),
    dn: hasTag(tags, 'neutralization') || hasTag(tags, 'dn'),
    fn: hasTag(tags, 'fn'),
    dt: hasTag(tags, 'dt'),
    ft: hasTag(tags, 'ft'),
    danger: danger3 ? 3 : danger2 ? 2 : hasTag(tags, 'danger') ? 1 : 0,
    danger2,
    speed: speeds[0] === undefined ? null : Number(speeds[0]),
  }
}

function tagText(drawing: WaypointDrawing | undefined): string {
  let text = ''
  for (const element of drawing?.elements ?? [])
    if (element.type === 'Icon' && element.gpx_tags) text += `,${element.gpx_tags}`
  return text
}

const readings = new Map<string, IconTags>()

/** Tags come from the catalogue's templates, so a route repeats a few combinations over and over. */
export function readIconTags(waypoint: Waypoint): IconTags {
  const text = `${tagText(waypoint.notes)}${tagText(waypoint.tulip)},${waypoint.waypointIcon?.gpx_tags ?? ''}`
  let reading = readings.get(text)
  if (!reading) readings.set(text, (reading = read(collectGpxTags(waypoint))))
  return reading
}
