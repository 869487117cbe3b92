import {
  chainSectionTcStart,
  getEmptySectionHeader,
  isStageStart,
  isTyped,
  isZoneSection,
  SHARED_CONTROL,
  TAKEN_OVER,
} from '@/model/sections'
import type { ZoneType } from '@/model/icons/iconRecord'
import type { FollowingField, SectionHeader, Waypoint } from '@/model/types'
import { controlOpensSection, controlOptions } from '@/utils/controls/controlZones'
import type { EntryDraft } from './entries'

/** The kind of section that a waypoint's time control opens, which only a regroup's exit does. */
export function zoneSectionKind(waypoint: Pick<Waypoint, 'notes'>): ZoneType | null {
  const control = controlOptions(waypoint.notes?.elements)
  return controlOpensSection(control) ? (control.zones[0]?.type ?? null) : null
}

/** Whether a header came with its control's zones: at the route's start and that of a stage there is one anyway. */
function isZoneCreated({ waypointid, sectionHeader, notes }: Waypoint): boolean {
  return isZoneSection(sectionHeader?.t_kind) && waypointid > 0 && !notes.elements.some(isStageStart)
}

/** 7 gives 8; a number that isn't plain has no successor and stays. */
export function nextSectionNumber(section: string | undefined): string {
  const number = String(section ?? '').trim()
  return /^\d+$/.test(number) ? String(Number(number) + 1) : number
}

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
  private stage = 0

  /** Gives a control that opens a section its header, and takes away one that nothing but a zone had made. */
  settle(waypoint: Waypoint): void {
    const header = waypoint.sectionHeader
    if (zoneSectionKind(waypoint)) waypoint.sectionHeader ??= getEmptySectionHeader(true)
    else if (header && isZoneCreated(waypoint) && !isTyped(header)) waypoint.sectionHeader = undefined
  }

  pass(entry: EntryDraft): void {
    const { waypoint } = entry
    const header = waypoint.sectionHeader
    if (!header) return
    const zone = zoneSectionKind(waypoint)
    header.transit = !opensStage(entry, header)
    header.t_kind = zone ?? (header.transit ? 'transit' : 'special')
    this.follow(header, this.given(waypoint, zone !== null))
    header.t_ss_ordinal = header.transit ? 0 : this.nextStage(header)
    this.previous = header
  }

  /** Fills in anew all that isn't the author's, as the sections beside may be others now. */
  private follow(header: SectionHeader, given: Given): void {
    const { previous } = this
    const isOlder = !header.typed
    const typed = (header.typed ??= this.typedIn(header, given))
    for (const field of TAKEN_OVER) if (!typed.includes(field)) header[field] = given[field]
    for (const { end, start } of SHARED_CONTROL) {
      if (!typed.includes(end)) header[end] = ''
      if (!previous || previous.typed!.includes(end) || !typed.includes(start)) continue
      // An older roadbook opens as it was.
      if (isOlder) previous.typed = [...previous.typed!, end]
      else previous[end] = header[start]
    }
  }

  /** What an author has typed in the header of an older roadbook: all that differs from what it would take over. */
  private typedIn(header: SectionHeader, given: Given): FollowingField[] {
    const isOpen = (field: FollowingField) =>
      this.previous && field.startsWith('tcStart') ? header[field] === undefined : !header[field]
    const own = TAKEN_OVER.filter((field) => header[field] !== given[field])
    return [...own, ...SHARED_CONTROL.map(({ end }) => end)].filter((field) => !isOpen(field))
  }

  private given(waypoint: Waypoint, atZone: boolean): Given {
    const { previous } = this
    if (!previous) return isZoneCreated(waypoint) ? NOTHING : { ...NOTHING, tcStartNumber: '0', section: '1' }
    return {
      ...chainSectionTcStart(previous, getEmptySectionHeader(true), atZone),
      day: previous.day,
      section: atZone ? nextSectionNumber(previous.section) : previous.section,
    }
  }

  /** A number that the author typed restarts the count. */
  private nextStage({ sSOrdinal }: SectionHeader): number {
    const typed = String(sSOrdinal ?? '').trim()
    this.stage = typed && Number.isFinite(Number(typed)) ? Number(typed) : this.stage + 1
    return this.stage
  }
}
