import { chainSectionTcStart, getEmptySectionHeader, isZoneSection } from '@/model/sections'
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

/** Hands on from header to header what an author leaves open, and counts the stages. */
export class HeaderWalk {
  private previous: SectionHeader | undefined
  private stage = 0

  /** Gives a control that opens a section its header, and takes away one that nothing but a zone had made. */
  settle(waypoint: Waypoint): void {
    const header = waypoint.sectionHeader
    if (zoneSectionKind(waypoint)) waypoint.sectionHeader ??= getEmptySectionHeader(true)
    else if (!header) return
    else if (
      (headerIsZoneCreated(waypoint) && isBlank(header)) ||
      (isZoneSection(header.t_kind) && this.isAsZoneMadeIt(header))
    )
      waypoint.sectionHeader = undefined
  }

  private isAsZoneMadeIt(header: SectionHeader): boolean {
    const made = getEmptySectionHeader(true)
    if (this.previous) this.chain(this.previous, made, true)
    return (Object.keys(header) as (keyof SectionHeader)[]).every(
      (field) => field.startsWith('t_') || (header[field] ?? '') === (made[field] ?? ''),
    )
  }

  pass(entry: EntryDraft): void {
    const { waypoint } = entry
    const header = waypoint.sectionHeader
    if (!header) return
    const zone = zoneSectionKind(waypoint)
    header.transit = !opensStage(entry, header)
    header.t_kind = zone ?? (header.transit ? 'transit' : 'special')
    if (this.previous) this.chain(this.previous, header, zone !== null)
    else if (!headerIsZoneCreated(waypoint)) {
      header.tcStartNumber ||= '0'
      header.section ||= '1'
    }
    header.t_ss_ordinal = header.transit ? 0 : this.nextStage(header)
    this.previous = header
  }

  private chain(previous: SectionHeader, header: SectionHeader, atZone: boolean): void {
    Object.assign(header, chainSectionTcStart(previous, header, atZone))
    header.day ||= previous.day
    header.section ||= atZone ? nextSectionNumber(previous.section) : previous.section
  }

  /** A number that the author typed restarts the count. */
  private nextStage({ sSOrdinal }: SectionHeader): number {
    const typed = String(sSOrdinal ?? '').trim()
    this.stage = typed && Number.isFinite(Number(typed)) ? Number(typed) : this.stage + 1
    return this.stage
  }
}
