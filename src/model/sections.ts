import { parseDuration } from '@/utils/itinerary/clockTexts'
import type { LayeredElement } from './elements'
import { ZONE_TYPES, type ZoneType } from './icons/iconRecord'
import type { FollowingField, SectionHeader } from './types'

/** True for the sections that a control zone opens. */
export function isZoneSection(kind: string | undefined): kind is ZoneType {
  return (ZONE_TYPES as readonly (string | undefined)[]).includes(kind)
}

/** True for the signs that open a special stage with a header of its own. */
export const isStageStart = (element: LayeredElement): boolean =>
  element.type === 'Icon' && element.section_header_type === 'special'

/**
 * The number of the special stage that a header opens, as everything prints it: its author's own, such as
 * "7B", else the counted one. Empty on a road section.
 */
export function stageNumberOf(header: SectionHeader | undefined): string {
  if (!header || header.transit) return ''
  return String(header.sSOrdinal ?? '').trim() || String(header.t_ss_ordinal || '')
}

/** The numbers of the controls that a section runs between: their author's own, else the counted ones. */
export const controlNumbersOf = (header: SectionHeader) => ({
  from: header.tcStartNumber || header.t_tcStartId || '',
  to: header.tcEndNumber || header.t_tcEndId || '',
})

/** A section's time allowed as its header keeps and prints it, in whole minutes. What is no duration stays as it is. */
export const sectionMinutes = (time: string | number | undefined): string =>
  String(parseDuration(time) ?? time ?? '')

/** A header as the author first meets it; its From control is still open to be chained. */
export function getEmptySectionHeader(transit: boolean): SectionHeader {
  return {
    routeRevised: '',
    section: '',
    day: '',
    sSName: '',
    time: '',
    tcEndNumber: '',
    tcEnd: '',
    transit,
    t_distance: 0,
    t_average: 0,
    t_ss_ordinal: 0,
  }
}

/** What a header takes over from the section before it until its author types there. */
export const TAKEN_OVER = ['tcStartNumber', 'tcStart', 'day', 'section'] as const

/** A section ends at the control where the next one begins: what is typed in one of their headers is told by both. */
export const SHARED_CONTROL = [
  { end: 'tcEndNumber', start: 'tcStartNumber' },
  { end: 'tcEnd', start: 'tcStart' },
] as const

export const FOLLOWING: readonly FollowingField[] = [...TAKEN_OVER, ...SHARED_CONTROL.map(({ end }) => end)]

/** What its author has written in a header. Older roadbooks don't tell it from what was taken over. */
export function typedTexts(header: SectionHeader): Partial<SectionHeader> {
  const fields = ['routeRevised', 'sSName', 'sSOrdinal', 'time', ...(header.typed ?? FOLLOWING)] as const
  return Object.fromEntries(fields.flatMap((field) => (header[field] ? [[field, header[field]]] : [])))
}

export const isTyped = (header: SectionHeader): boolean => Object.keys(typedTexts(header)).length > 0

const NAMES = ['tcStart', 'tcEnd', 'sSName', 'day'] as const

/** The names that the itinerary takes from a header and does not find there. */
export function missingNames(header: SectionHeader): (typeof NAMES)[number][] {
  return NAMES.filter((name) => !(name === 'sSName' && header.transit) && !String(header[name] ?? '').trim())
}

/**
 * The time control after this one at the same venue: 2 gives 3, 1C gives 1D. A compound number
 * ("1A-1B") serves several passes and has no single successor.
 */
export function nextTcNumber(previous: unknown): string {
  const number = String(previous ?? '').trim()
  if (/^\d+$/.test(number)) return String(Number(number) + 1)
  const lettered = /^(\d+)([A-Ya-y])$/.exec(number)
  return lettered ? lettered[1] + String.fromCharCode(lettered[2]!.charCodeAt(0) + 1) : ''
}

/** The From control of a header: the author's own, else where the section before it ended. */
export function chainSectionTcStart(
  previous: SectionHeader | undefined,
  current: SectionHeader,
  atZone: boolean,
): { tcStartNumber: string; tcStart: string } {
  const endNumber = previous?.tcEndNumber ?? ''
  return {
    tcStartNumber: current.tcStartNumber ?? (atZone ? nextTcNumber(endNumber) : endNumber),
    tcStart: current.tcStart ?? previous?.tcEnd ?? '',
  }
}
