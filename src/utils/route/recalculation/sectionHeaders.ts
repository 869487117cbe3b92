import {
  chainSectionTcStart,
  getEmptySectionHeader,
  isStageStart,
  isTyped,
  isZoneSection,
  SHARED_CONTROL,
  TAKEN_OVER,
  withoutFollowedEnd,
} from '@/model/sections'
import type { ZoneType } from '@/model/icons/iconRecord'
import type { SectionHeader, Waypoint } from '@/model/types'
import { controlOpensSection, controlOptions } from '@/utils/controls/controlZones'
import type { EntryDraft } from './entries'

/** The kind of section that a waypoint's time control opens, which only a regroup's exit does. */
export function zoneSectionKind(waypoint: Pick<Waypoint, 'notes'>): ZoneType | null {
  const control = controlOptions(waypoint.notes?.elements)
  return controlOpensSection(control) ? (control.zones[0]?.type ?? null) : null
}

/** Whether a header came with its control's zones and not from the author. */
export function headerIsZoneCreated({
  sectionHeader,
  notes,
}: Pick<Waypoint, 'sectionHeader' | 'notes'>): boolean {
  if (isZoneSection(sectionHeader?.t_kind)) return true
  // A stage's own header stays, also where a zone opens a section.
  if (notes?.elements.some(isStageStart)) return false
  return !sectionHeader?.sSName && controlOptions(notes?.elements).zones.length > 0
}

/** 7 gives 8; a number that isn't plain has no successor and stays. */
export function nextSectionNumber(section: string | undefined): string {
  const number = String(section ?? '').trim()
  return /^\d+$/.test(number) ? String(Number(number) + 1) : number
}

const isBlank = (header: SectionHeader): boolean =>
  !header.section && !header.day && !header.time && !header.tcEnd && !header.tcEndNumber

/**
 * The route's first entry has a header whatever its signs say, and so have entries of older roadbooks: they
 * open a stage where they name one.
 */
function opensStage({ tags }: EntryDraft, { sSName, sSOrdinal }: SectionHeader): boolean {
  return tags.dss || (!tags.timecontrol && Boolean(sSName || sSOrdinal))
}

type Given = Pick<SectionHeader, (typeof TAKEN_OVER)[number]>
const NOTHING: Given = { day: '', section: '' }

/** Hands on from header to header what an author leaves open, and counts the stages. */
export class HeaderWalk {
  private previous: SectionHeader | undefined
  private previousIsNew = false
  private stage = 0

  /** Gives a control that opens a section its header, and takes away one that nothing but a zone had made. */
  settle(waypoint: Waypoint): void {
    const header = waypoint.sectionHeader
    if (zoneSectionKind(waypoint)) waypoint.sectionHeader ??= getEmptySectionHeader(true)
    else if (!header) return
    else if (
      (headerIsZoneCreated(waypoint) && isBlank(header)) ||
      (isZoneSection(header.t_kind) && !isTyped(header))
    )
      waypoint.sectionHeader = undefined
  }

  pass(entry: EntryDraft): void {
    const { waypoint } = entry
    const header = waypoint.sectionHeader
    if (!header) return
    const zone = zoneSectionKind(waypoint)
    // Older roadbooks don't tell what was typed: there it is what differs.
    const isNew = header.t_kind === undefined
    Object.assign(header, withoutFollowedEnd(header))
    header.transit = !opensStage(entry, header)
    header.t_kind = zone ?? (header.transit ? 'transit' : 'special')
    this.takeOver(waypoint, header, zone !== null, isNew)
    if (!zone) this.carryBack(header)
    header.t_ss_ordinal = header.transit ? 0 : this.nextStage(header)
    this.previous = header
    this.previousIsNew = isNew
  }

  /** What an author types for a From control is told by the section that ends there, unless that has its own. */
  private carryBack(header: SectionHeader): void {
    const { previous } = this
    if (!previous) return
    for (const { end, start, followed } of SHARED_CONTROL) {
      const isOpen = !previous[end] || (this.previousIsNew && previous[end] === header[start])
      if (isOpen && header[start] && header.typed?.includes(start))
        previous[end] = previous[followed] = header[start]
    }
  }

  private given(waypoint: Waypoint, atZone: boolean): Given {
    const { previous } = this
    if (!previous)
      return headerIsZoneCreated(waypoint) ? NOTHING : { ...NOTHING, tcStartNumber: '0', section: '1' }
    return {
      ...chainSectionTcStart(previous, getEmptySectionHeader(true), atZone),
      day: previous.day,
      section: atZone ? nextSectionNumber(previous.section) : previous.section,
    }
  }

  /** Fills in anew all that isn't the author's, as the sections before it may be others now. */
  private takeOver(waypoint: Waypoint, header: SectionHeader, atZone: boolean, isNew: boolean): void {
    const given = this.given(waypoint, atZone)
    const typed = TAKEN_OVER.filter((field) => {
      const text = header[field]
      const isOpen = this.previous && field.startsWith('tc') ? text === undefined : !text
      return !isOpen && (header.typed?.includes(field) || (isNew && text !== given[field]))
    })
    for (const field of TAKEN_OVER)
      if (!typed.includes(field) && header[field] !== given[field]) header[field] = given[field]
    if (!typed.length) header.typed = undefined
    else if (typed.join() !== header.typed?.join()) header.typed = typed
  }

  /** A number that the author typed restarts the count. */
  private nextStage({ sSOrdinal }: SectionHeader): number {
    const typed = String(sSOrdinal ?? '').trim()
    this.stage = typed && Number.isFinite(Number(typed)) ? Number(typed) : this.stage + 1
    return this.stage
  }
}
