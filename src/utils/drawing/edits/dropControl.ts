import type { LayeredElement } from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'
import { FOLLOWING, getEmptySectionHeader, isStageStart, isTyped, typedTexts } from '@/model/sections'
import type { SectionHeader, Waypoint } from '@/model/types'
import { wayToNext, type CellContext } from '../cellTexts/cellContext'
import {
  addDistanceToNext,
  isTakenOver,
  MISSING_DISTANCE,
  newControlText,
  type ControlTag,
} from '../cellTexts/controlTexts'
import type { CellKind } from '../tulip/frame'
import { addElements, elementsOf, withElements } from './elements'

/** A stage rally control: in the notes it takes the place of one of its kind and opens or closes a section. */
export function dropControl(
  waypoint: Waypoint,
  icon: IconRecord,
  kind: CellKind,
): { waypoint: Waypoint; icon: IconRecord } {
  // A control that is only drawn in a tulip exports no tag.
  if (kind === 'tulip') return { waypoint, icon: { ...icon, gpx_tags: undefined } }
  const section = icon.section_header_type
  if (kind !== 'notes' || !(section || waypoint.waypointid === 0)) return { waypoint, icon }
  const sectionHeader = headerWith(waypoint, section)
  return { waypoint: { ...withoutControl(waypoint, icon), sectionHeader }, icon }
}

/** The header that stands at a waypoint with another control. Only a second stage start begins a new one. */
function headerWith(
  { waypointid, sectionHeader: header, notes }: Waypoint,
  section: string | undefined,
): SectionHeader | undefined {
  const hadStart = notes.elements.some(isStageStart)
  if (section === 'special')
    return header && !hadStart ? { ...header, transit: false } : getEmptySectionHeader(false)
  if (waypointid === 0) return header ?? getEmptySectionHeader(true)
  return header && (hadStart || isTyped(header)) ? header : undefined
}

function withoutControl(
  waypoint: Waypoint,
  { section_header_type: section, smartTag }: IconRecord,
): Waypoint {
  const elements = elementsOf(waypoint, 'notes')
  const old = section && elements.find((one) => one.type === 'Icon' && one.section_header_type === section)
  if (!old) return waypoint
  const tags: unknown[] = smartTag === 'tc' ? ['tc', WAY_TO_NEXT] : [smartTag]
  const belongs = (one: LayeredElement) => one.type === 'Text' && one.smartTag && tags.includes(one.smartTag)
  const kept = elements.filter((one) => one !== old && !belongs(one))
  return { ...withElements(waypoint, 'notes', kept), showCoordinates: false }
}

/** What an icon's `postRender` names; nothing else is ever run. */
const COMPANIONS: Readonly<Record<string, ControlTag>> = {
  'timeControl()': 'tc',
  "startSpecialStage('${dss}')": 'dss',
  "finishSpecialStage('${ass}')": 'ass',
  "stop('STOP')": 'stop',
}

/** Adds the texts that come along with a control, where the notes don't have them yet. */
export function withCompanionTexts(
  waypoint: Waypoint,
  icon: Pick<IconRecord, 'postRender' | 'smartTag'>,
  context: Omit<CellContext, 'waypoint'>,
): Waypoint {
  const name = icon.postRender ?? ''
  const tag = Object.hasOwn(COMPANIONS, name) ? COMPANIONS[name] : undefined
  if (!tag || isTakenOver(waypoint, tag)) return waypoint
  const edited: Waypoint = { ...waypoint, showCoordinates: true }
  const labelled = hasText(waypoint, tag)
    ? edited
    : addElements(edited, 'notes', newControlText(tag, { ...context, waypoint }))
  return icon.smartTag === 'tc' ? withWayToNext(labelled, context) : labelled
}

const WAY_TO_NEXT = 'distance_to_next'

const hasText = (waypoint: Waypoint, smartTag: string): boolean =>
  elementsOf(waypoint, 'notes').some((one) => one.type === 'Text' && one.smartTag === smartTag)

/** A time control that brings its texts tells the way to the section that begins on the next row. */
export function withWayToNext(waypoint: Waypoint, context: Omit<CellContext, 'waypoint'>): Waypoint {
  const isTold = hasText(waypoint, WAY_TO_NEXT) || isTakenOver(waypoint, WAY_TO_NEXT)
  if (!hasText(waypoint, 'tc') || isTold || (context.next && !waypoint.t_next_has_header)) return waypoint
  const distance = wayToNext({ ...context, waypoint }) ?? 0
  return addElements(waypoint, 'notes', addDistanceToNext(distance, { ...context, waypoint }))
}

/** The control when another row follows it instead. What waits for the roadbook to go on stays. */
export function withoutWayToNext(waypoint: Waypoint): Waypoint {
  const elements = elementsOf(waypoint, 'notes')
  const way = elements.find(
    (one) => one.type === 'Text' && one.smartTag === WAY_TO_NEXT && one.color !== MISSING_DISTANCE,
  )
  if (!way || isTakenOver(waypoint, WAY_TO_NEXT)) return waypoint
  const kept = elements.filter((one) => one !== way)
  return withElements(waypoint, 'notes', kept)
}

/** Controls pasted into notes bring their texts along, and a stage start the header that was copied with it. */
export function withPastedControls(
  waypoint: Waypoint,
  pasted: readonly LayeredElement[],
  copied: SectionHeader | undefined,
  context: Omit<CellContext, 'waypoint'>,
): Waypoint {
  const { sectionHeader: own } = waypoint
  const texts = { ...(copied && typedTexts(copied)), ...(own && typedTexts(own)) }
  const typed = FOLLOWING.filter((field) => texts[field])
  const sectionHeader = pasted.some(isStageStart) ? { ...getEmptySectionHeader(false), ...texts, typed } : own
  return pasted
    .filter((element) => element.type === 'Icon')
    .reduce<Waypoint>((edited, icon) => withCompanionTexts(edited, icon, context), {
      ...waypoint,
      sectionHeader,
    })
}
