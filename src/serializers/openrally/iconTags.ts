import { isIcon, type IconElement } from '@/model/elements'
import type { Waypoint, WaypointIcon } from '@/model/types'
import type { XmlAttributes, XmlElement } from '@/serializers/xml/writeXml'

type TaggedIcon = IconElement | WaypointIcon

/** The icons that speak for a waypoint; those of distance markers only draw. */
export function speakingIcons(waypoint: Waypoint): TaggedIcon[] {
  const notes = (waypoint.notes?.elements ?? []).filter(isIcon).filter((icon) => !icon.etGroup)
  const tulip = (waypoint.tulip?.elements ?? []).filter(isIcon)
  return [...notes, ...tulip, ...(waypoint.waypointIcon ? [waypoint.waypointIcon] : [])]
}

/** One element, empty or with a text: its name, what stands in its tag, its text. */
const TEMPLATE = /^\s*<\s*([\w.-]+)(?![\w.-])([^>]*?)(?:\/>|>([^<]*)<\/\s*\1\s*>)\s*$/

/** An option as it is written; lists and records are not for devices. */
function optionText(value: unknown): string | undefined {
  return ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : undefined
}

function fromTemplate(template: string, icon: TaggedIcon, heading: string): XmlElement | undefined {
  const [, name, inTag = '', text = ''] = TEMPLATE.exec(template.replace(/openrally:/gi, '')) ?? []
  if (!name) return undefined
  const attributes: XmlAttributes = {}
  const values: Record<string, string> = { cap: heading }
  for (const [option, value] of Object.entries(icon.options ?? {})) {
    const written = optionText(value)
    if (written === undefined) {
      if (option === 'reset') values.reset = '0'
      continue
    }
    values[option] = written
    if (inTag.includes(` ${option}=`)) attributes[option] = written
  }
  return { name, attributes, text: text.replace(/\$\{(\w+)\}/g, (_, option: string) => values[option] ?? '') }
}

/**
 * The elements that a waypoint's icons stand for, after those that it has already. Only the highest
 * danger is written, and an element without a text once.
 */
export function iconTags(waypoint: Waypoint, present: readonly XmlElement[]): XmlElement[] {
  const tags: XmlElement[] = []
  const heading = waypoint.t_cap === undefined || waypoint.t_cap < 0 ? '' : String(Math.round(waypoint.t_cap))
  let danger = 0
  for (const icon of speakingIcons(waypoint)) {
    for (const template of icon.gpx_tags?.split(',') ?? []) {
      const element = fromTemplate(template, icon, heading)
      if (!element) continue
      const { name, text } = element
      const isWritten = [...present, ...tags].some((other) => other.name === name)
      const level = name === 'danger' ? parseInt(text!, 10) : NaN
      if (!Number.isNaN(level)) danger = Math.max(danger, level)
      else if (name === 'stop' && text === '0') continue
      // A heading icon says what the waypoint may have said already; at the last one there is no heading.
      else if (name === 'cap' && (isWritten || !text)) continue
      else if (text || !isWritten) tags.push(element)
    }
  }
  if (danger > 0) tags.push({ name: 'danger', text: String(danger) })
  return tags
}
