import type { IconElement, TextElement } from '@/model/elements'
import { isStageStart } from '@/model/sections'
import type { Waypoint } from '@/model/types'
import { isTakenOver } from '../cellTexts/controlTexts'
import type { CellKind } from '../tulip/frame'
import { elementOf, elementsOf, withElements } from './elements'

const TAGS_WITH_COORDINATES = ['dss', 'ass', 'stop', 'tc']

/** Takes elements out of a drawing, with all that came along with them. The track always stays. */
export function deleteElements(waypoint: Waypoint, kind: CellKind, eIds: readonly string[]): Waypoint {
  let edited = waypoint
  for (const eId of eIds) {
    const element = elementOf(edited, kind, eId)
    if (!element || element.type === 'Track') continue
    edited = withElements(
      edited,
      kind,
      elementsOf(edited, kind).filter((other) => other !== element),
    )
    if (element.type === 'Icon') edited = withoutCompanions(edited, kind, element)
    if (element.type === 'Text') edited = takeOver(edited, kind, element)
  }
  return edited
}

function withoutCompanions(waypoint: Waypoint, kind: CellKind, icon: IconElement): Waypoint {
  let edited = waypoint
  // The address goes in the same step: left standing, it would bring the icon back.
  if (icon.name === 'Custom URL') edited = withoutCustomUrl(edited)
  if (kind !== 'notes') return edited
  // The header of a stage belongs to its start, whatever other control stands beside that.
  if (icon.section_header_type && !elementsOf(edited, kind).some(isStageStart))
    edited = { ...edited, sectionHeader: undefined }
  const tag = icon.smartTag
  if (!tag || isTakenOver(waypoint, tag)) return edited
  if (TAGS_WITH_COORDINATES.includes(tag)) edited = { ...edited, showCoordinates: false }
  for (const gone of tag === 'tc' ? [tag, 'distance_to_next'] : [tag]) {
    const elements = elementsOf(edited, kind)
    const companion = elements.find((one) => one.type === 'Text' && one.smartTag === gone)
    if (companion)
      edited = withElements(
        edited,
        kind,
        elements.filter((other) => other !== companion),
      )
  }
  return edited
}

function withoutCustomUrl(waypoint: Waypoint): Waypoint {
  const kinds: CellKind[] = ['tulip', 'notes', 'organizerNotes']
  return kinds.reduce<Waypoint>(deleteCustomUrlIcon, { ...waypoint, customURL: '' })
}

/** Takes the icon of the waypoint's own address out of a drawing; the same waypoint when it has none. */
export function deleteCustomUrlIcon(waypoint: Waypoint, kind: CellKind): Waypoint {
  const elements = elementsOf(waypoint, kind)
  const kept = elements.filter((one) => one.type !== 'Icon' || one.name !== 'Custom URL')
  return kept.length === elements.length ? waypoint : withElements(waypoint, kind, kept)
}

/** A control's text that its author removes or rewrites is theirs from then on. */
export function takeOver(waypoint: Waypoint, kind: CellKind, { smartTag }: TextElement): Waypoint {
  if (kind !== 'notes' || !smartTag || isTakenOver(waypoint, smartTag)) return waypoint
  const tags = waypoint.overridenSmartTags instanceof Map ? waypoint.overridenSmartTags : []
  return { ...waypoint, overridenSmartTags: new Map([...tags, [smartTag, true]]) }
}
