import { phrase } from '@/configs/i18n'
import { ZONE_TYPES, type ControlZone, type ZoneType } from '@/model/icons/iconRecord'
import type { LayeredElement } from '@/model/elements'

type ZoneTexts = Readonly<Partial<Record<ZoneType, string>>>

/** As printed; a custom zone prints its venue. */
export const ZONE_WORDS: ZoneTexts = {
  regroup: 'REGROUP',
  service: 'SERVICE',
  flexi_service: 'FLEXI SERVICE',
  remote_service: 'REMOTE SERVICE',
  tfz: 'TYRE FIT ZONE',
  technical: 'TECHNICAL ZONE',
  parc_ferme: 'PARC FERMÉ',
}

/** Translation keys. */
export const ZONE_PICKER_LABELS: Readonly<Record<ZoneType, string>> = {
  regroup: phrase('Regroup'),
  service: phrase('Service'),
  flexi_service: phrase('Flexi Service'),
  remote_service: phrase('Remote Service Zone'),
  tfz: phrase('Tyre Fitting Zone'),
  technical: phrase('Technical Zone'),
  parc_ferme: phrase('Parc Fermé'),
  custom: phrase('Custom'),
}

/** Names of the zones' markers in OpenRally files, without their end. */
export const ZONE_MARKER_STEMS: ZoneTexts = {
  regroup: 'regroup',
  service: 'service',
  flexi_service: 'flexi_service',
  tfz: 'tfz',
  technical: 'technical_zone',
  parc_ferme: 'parc_ferme',
}

/** What a time control's icon says about the zones that the control stands at. */
export interface ControlOptions {
  zones: readonly ControlZone[]
  opensSection?: boolean
}

const NO_ZONES: readonly ControlZone[] = []
const NO_CONTROL: ControlOptions = { zones: NO_ZONES }

/** Reads the first time-control icon of the elements. */
export function controlOptions(elements: readonly LayeredElement[] | undefined): ControlOptions {
  for (const element of elements ?? []) {
    if (element.type !== 'Icon' || element.smartTag !== 'tc') continue
    const { zones, opensSection } = element.options ?? {}
    return { zones: Array.isArray(zones) ? zones : NO_ZONES, opensSection }
  }
  return NO_CONTROL
}

export function zoneDirection(
  zones: readonly ControlZone[] | undefined,
  type: ZoneType,
): ControlZone['direction'] | null {
  return zones?.find((zone) => zone.type === type)?.direction ?? null
}

/**
 * The zones after the author chose an end of a zone. Choosing the present end again clears the zone;
 * a control is the entrance of one zone at most, and the exit of one at most.
 */
export function setZoneDirection(
  zones: readonly ControlZone[] | undefined,
  type: ZoneType,
  direction: ControlZone['direction'],
): ControlZone[] {
  const before = zones?.find((zone) => zone.type === type)
  const kept = (zones ?? []).filter((zone) => zone.type !== type)
  const chosen: ControlZone = { type, direction }
  if (before?.label !== undefined) chosen.label = before.label
  const after =
    before?.direction === direction ? kept : [...kept.filter((zone) => zone.direction !== direction), chosen]
  return ZONE_TYPES.flatMap((known) => after.find((zone) => zone.type === known) ?? [])
}

export function hasOutZone(zones: readonly ControlZone[] | undefined): boolean {
  return zones?.some((zone) => zone.direction === 'out') ?? false
}

export function zoneOpensSectionByDefault(zone: ControlZone): boolean {
  return zone.type === 'regroup' && zone.direction === 'out'
}

export function controlOpensSectionByDefault(zones: readonly ControlZone[] | undefined): boolean {
  return zones?.some(zoneOpensSectionByDefault) ?? false
}

/** Only a regroup's exit opens a section, unless its author said no; other stored answers never count. */
export function controlOpensSection({ zones, opensSection }: ControlOptions): boolean {
  return controlOpensSectionByDefault(zones) && (opensSection ?? true)
}

/** As printed: "REGROUP IN". A custom zone without a venue and a zone of an unknown type print nothing. */
export function zoneLabel(zone: ControlZone): string {
  const name = zone.type === 'custom' ? zone.label?.trim() : ZONE_WORDS[zone.type]
  return name ? `${name} ${zone.direction === 'in' ? 'IN' : 'OUT'}` : ''
}

const zoneLabels = (zones: readonly ControlZone[] | undefined): string[] =>
  (zones ?? []).map(zoneLabel).filter(Boolean)

export function controlZonesLabel(zones: readonly ControlZone[] | undefined): string {
  return zoneLabels(zones).join(' / ')
}

export function controlZonesStacked(zones: readonly ControlZone[] | undefined): string {
  return zoneLabels(zones).join('\n')
}

/** Names of the zones' elements in OpenRally files. */
export function controlZoneMarkers(zones: readonly ControlZone[] | undefined): string[] {
  return (zones ?? []).flatMap((zone) => {
    const stem = ZONE_MARKER_STEMS[zone.type]
    return stem ? `${stem}_${zone.direction}` : []
  })
}
