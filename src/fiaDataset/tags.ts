import type { Waypoint } from '@/model/types'

type Signs = Pick<Waypoint, 'waypointIcon' | 'tulip' | 'notes'>

/** The GPX tags of a waypoint's signs as one text: its own icon, its tulip, its notes. */
export function tagsOf({ waypointIcon, tulip, notes }: Signs): string {
  const drawn = [
    ...(tulip?.elements ?? []),
    ...(notes?.elements ?? []).filter((e) => !('etGroup' in e && e.etGroup)),
  ]
  const signs = drawn.map((element) => (element.type === 'Icon' ? element.gpx_tags : undefined))
  return [waypointIcon?.gpx_tags, ...signs].filter(Boolean).join(',')
}

/** Whole names only: a service point's "assistance" is no "ass", the end of a stage. */
export const hasTag = (waypoint: Signs, tag: string): boolean =>
  new RegExp(`<${tag}[\\s/>]`).test(tagsOf(waypoint))

/** The value of a tag's attribute; null where there is none. */
export const tagAttribute = (waypoint: Signs, tag: string, attribute: string): string | null =>
  new RegExp(`<${tag}[^>]*\\b${attribute} *= *"([^"]*)"`).exec(tagsOf(waypoint))?.[1] ?? null

/** The names of the tags in a text, each once. */
export const tokensIn = (tags: string): string[] => [
  ...new Set(Array.from(tags.matchAll(/<([a-z][\w-]*)(?=[\s/>])/gi), ([, name]) => name!)),
]

export const tokensFor = (waypoint: Signs): string[] => tokensIn(tagsOf(waypoint))
