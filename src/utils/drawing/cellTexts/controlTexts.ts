import { DEFAULT_ICON_WIDTH } from '@/constants'
import { notesWidthFor } from '@/formatGeometry'
import type { TextElement } from '@/model/elements'
import { stageNumberOf } from '@/model/sections'
import type { SectionHeader, Waypoint } from '@/model/types'
import { controlOptions, controlZonesStacked } from '@/utils/controls/controlZones'
import { distanceText, type CellContext } from './cellContext'

/** The texts beside control icons that the program keeps up to date until their author takes them over. */
export type ControlTag = 'tc' | 'dss' | 'ass' | 'stop'

export const TC_TEXT_SIZE = 15
const TC_TEXT_MIN_SIZE = 10
/** Width of a bold capital as a share of the font size; a little wide, as a wrapped line costs more than a small one. */
const TC_TEXT_EM = 0.66
const ICON_GAP = 5

export function isControlTag(tag: string | undefined): tag is ControlTag {
  return tag === 'tc' || tag === 'dss' || tag === 'ass' || tag === 'stop'
}

export function isTakenOver(waypoint: Pick<Waypoint, 'overridenSmartTags'>, tag: string): boolean {
  const tags = waypoint.overridenSmartTags
  return tags instanceof Map && tags.has(tag)
}

/** The largest size up to `base` at which the longest of these lines fits the width. */
export function fittingSize(lines: string[], width: number, base = TC_TEXT_SIZE): number {
  const longest = Math.max(1, ...lines.map((line) => line.length))
  return Math.min(base, Math.max(TC_TEXT_MIN_SIZE, Math.floor(width / (longest * TC_TEXT_EM))))
}

/** Room beside an icon at the left of the notes. */
export function roomBesideIcon({ format }: Pick<CellContext, 'format'>): number {
  return notesWidthFor(format) - DEFAULT_ICON_WIDTH - ICON_GAP
}

export function controlText(tag: ControlTag, context: CellContext): string {
  const { waypoint } = context
  switch (tag) {
    case 'stop':
      return 'STOP'
    case 'dss':
      return stageText('START', waypoint.sectionHeader, context)
    case 'ass':
      return stageText('FINISH', waypoint.t_sectionHeader, context)
    case 'tc':
      return timeControlText(context)
  }
}

function stageText(word: string, header: SectionHeader | undefined, context: CellContext): string {
  const unit = context.settings.units === 'metric' ? 'km' : 'mi'
  const length = distanceText(header?.t_ss_distance ?? 0, context)
  return [word, `SS ${stageNumberOf(header) || 0}`, header?.sSName ?? '', `${length} ${unit}`].join('\n')
}

/** The control's number, its name, and a line for each zone that it stands at. */
function timeControlText({ waypoint, kind }: CellContext): string {
  const { sectionHeader: own, t_sectionHeader: inForce, t_onTheWay, safetyData } = waypoint
  const number = own ? own.tcStartNumber : inForce?.tcEndNumber
  const name = own ? own.tcStart : t_onTheWay ? safetyData?.customLocation : inForce?.tcEnd
  const zones = controlZonesStacked(controlOptions(waypoint[kind]?.elements).zones)
  return [waypoint.t_controlId || `TC ${number || '?'}`, name ?? '', ...(zones ? [zones] : [])].join('\n')
}

/** The text that a control icon brings along, to the right of the icon. */
export function newControlText(tag: ControlTag, context: CellContext): TextElement {
  const text = controlText(tag, context)
  const width = roomBesideIcon(context)
  const element: TextElement = {
    eId: crypto.randomUUID(),
    type: 'Text',
    smartTag: tag,
    text,
    fontSize: tag === 'tc' ? fittingSize(text.split('\n'), width) : TC_TEXT_SIZE,
    lineHeight: 1,
    width,
    height: 100,
    x: notesWidthFor(context.format) / 2 + (DEFAULT_ICON_WIDTH - ICON_GAP) / 2,
    y: tag === 'stop' ? 20 : 40,
  }
  return tag === 'tc' ? { ...element, y: 5, originY: 'top' } : element
}

/** As it stands beside a time control. */
export const distanceToNext = (distance: number, context: CellContext): string =>
  `(${distanceText(distance, context).replace('.', ',')})`

/** Colour of a distance that its author still has to fill in. */
export const MISSING_DISTANCE = '#FF0000'

/**
 * The distance from a time control to the next entry. At the end of the roadbook there is none: the
 * author fills the red text in.
 */
export function addDistanceToNext(distance: number, context: CellContext): TextElement {
  const known = distance > 0
  return {
    eId: crypto.randomUUID(),
    type: 'Text',
    smartTag: 'distance_to_next',
    text: distanceToNext(distance, context),
    fontSize: 14,
    fontWeight: 'normal',
    color: known ? '#000000' : MISSING_DISTANCE,
    selectable: !known,
    editable: !known,
    x: 150,
    y: 80,
  }
}
