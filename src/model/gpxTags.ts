import type { WaypointDrawing } from './elements'
import type { Waypoint } from './types'

const NO_TAGS: readonly string[] = []

function addTags(tags: Set<string>, gpxTags: string | undefined): void {
  if (!gpxTags) return
  for (const tag of gpxTags.split(',')) if (tag) tags.add(tag)
}

function addDrawingTags(tags: Set<string>, drawing: WaypointDrawing | undefined): void {
  for (const element of drawing?.elements ?? []) if (element.type === 'Icon') addTags(tags, element.gpx_tags)
}

/** The GPX tags that a waypoint's icons stand for: notes first, then the tulip, then its own icon. */
export function collectGpxTags(
  waypoint: Pick<Waypoint, 'tulip' | 'notes' | 'waypointIcon'>,
): readonly string[] {
  const tags = new Set<string>()
  addDrawingTags(tags, waypoint.notes)
  addDrawingTags(tags, waypoint.tulip)
  addTags(tags, waypoint.waypointIcon?.gpx_tags)
  return tags.size ? [...tags] : NO_TAGS
}

const patterns = new Map<string, RegExp>()

/**
 * Whether a single tag such as "<openrally:danger>2</openrally:danger>" is there, with that value if one is given.
 * What the signs mean to the route is read by `icons/meaning`.
 */
export function hasTag(tags: readonly string[], name: string, value = ''): boolean {
  if (!tags.length) return false
  const key = `${name}>${value}`
  let pattern = patterns.get(key)
  if (!pattern) patterns.set(key, (pattern = new RegExp(`^<\\s*(?:[a-z]+:)?${name}[\\s+|/>]${value}`)))
  return tags.some((tag) => pattern.test(tag))
}
