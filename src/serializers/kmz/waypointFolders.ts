import { catalogue } from '@/model/icons/catalogue'
import { collectGpxTags, hasTag } from '@/model/gpxTags'
import { isIcon } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { folder } from './elements'

/** What decides where a waypoint stands. */
interface Signs {
  waypoint: Waypoint
  tags: readonly string[]
  /** The first tag of each icon: some icons that end one zone carry that of another behind it. */
  leadingTags: readonly string[]
  iconNames: readonly string[]
}

function signsOf(waypoint: Waypoint): Signs {
  const icons = [...waypoint.notes.elements, ...waypoint.tulip.elements].filter(isIcon)
  const leading = [...icons, waypoint.waypointIcon].flatMap(
    (icon) =>
      icon?.gpx_tags
        ?.split(',')
        .map((tag) => tag.trim())
        .find(Boolean) ?? [],
  )
  // The user's own icons have no name that means anything here.
  const iconNames = icons.flatMap(({ id = '' }) => catalogue.findById(id)?.name.toLowerCase() ?? [])
  return { waypoint, tags: collectGpxTags(waypoint), leadingTags: leading, iconNames }
}

const tagged =
  (...names: string[]) =>
  ({ tags }: Signs) =>
    names.some((name) => hasTag(tags, name))

const named =
  (part: string) =>
  ({ iconNames }: Signs) =>
    iconNames.some((name) => name.includes(part))

/** The kinds of navigation waypoints. */
const WP_TYPE_FOLDERS: readonly [tag: string, folder: string][] = [
  ['wps', 'Safety WP'],
  ['wpc', 'Control WP'],
  ['wpv', 'Visible WP'],
  ['wpe', 'Eclipse WP'],
  ['wpm', 'Masked WP'],
  ['wpn', 'Navigation WP'],
  ['wpp', 'Precise WP'],
]

const CONTROLS = 'Control Waypoints'
const OTHERS = 'Other Waypoints'

/** In their order. A waypoint stands in every folder that it belongs in. */
const FOLDERS: readonly [name: string, holds: (signs: Signs) => boolean][] = [
  ['TC - Start-Finish', tagged('dss', 'ass', 'timecontrol')],
  ['Speed Zones', ({ leadingTags }) => ['dz', 'fz'].some((name) => hasTag(leadingTags, name))],
  ['Neutralization-Transfer Zones', tagged('dn', 'dt', 'fn', 'ft', 'neutralization')],
  ['Refuel', tagged('fuel')],
  ['Bivouac', named('bivouac')],
  ['Radio Points', named('radio')],
  ['Dangers', (signs) => hasTag(signs.tags, 'danger') || signs.waypoint.t_has_any_danger === true],
  [CONTROLS, tagged(...WP_TYPE_FOLDERS.map(([tag]) => tag))],
]

export function waypointFolderCategories(waypoint: Waypoint): string[] {
  const signs = signsOf(waypoint)
  const names = FOLDERS.filter(([, holds]) => holds(signs)).map(([name]) => name)
  return names.length ? names : [OTHERS]
}

/** The kinds of navigation waypoint that stand there. */
export function waypointControlTypeFolders(waypoint: Waypoint): string[] {
  const tags = collectGpxTags(waypoint)
  return WP_TYPE_FOLDERS.filter(([tag]) => hasTag(tags, tag)).map(([, name]) => name)
}

/** A written waypoint and where it goes. */
export interface WaypointPlacemark {
  categories: readonly string[]
  controlTypes: readonly string[]
  xml: string
}

/** The folders that hold anything. */
export function waypointFoldersXml(placemarks: readonly WaypointPlacemark[]): string {
  const holding = (name: string, where: 'categories' | 'controlTypes') => {
    const held = placemarks.filter((placemark) => placemark[where].includes(name))
    return held.length ? folder(name, '', ...held.map(({ xml }) => xml)) : ''
  }
  const controls = WP_TYPE_FOLDERS.map(([, name]) => holding(name, 'controlTypes')).join('')
  return [...FOLDERS.map(([name]) => name), OTHERS]
    .map((name) => (name === CONTROLS ? controls && folder(name, '', controls) : holding(name, 'categories')))
    .join('')
}
