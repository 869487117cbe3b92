import type { ControlZone, ZoneType } from '../../model/icons/iconRecord'
import type { LayeredElement } from '../../model/elements'

interface ZoneKind {
  type: ZoneType
  /** As printed; a custom zone prints its venue. */
  word?: string
  /** Translation key. */
  pickerLabel: string
  /** Name of the marker in OpenRally files, without its end. */
  markerStem?: string
  /** Minutes that crews are held at the zone's exit. */
  hold?: number
}

/** In the order in which the picker lists and the roadbook prints them. */
export const ZONE_KINDS: readonly ZoneKind[] = [
  { type: 'regroup', word: 'REGROUP', pickerLabel: 'Regroup', markerStem: 'regroup' },
  { type: 'service', word: 'SERVICE', pickerLabel: 'Service', markerStem: 'service', hold: 30 },
  {
    type: 'flexi_service',
    word: 'FLEXI SERVICE',
    pickerLabel: 'Flexi Service',
    markerStem: 'flexi_service',
    hold: 45,
  },
  { type: 'remote_service', word: 'REMOTE SERVICE', pickerLabel: 'Remote Service Zone', hold: 20 },
  { type: 'tfz', word: 'TYRE FIT ZONE', pickerLabel: 'Tyre Fitting Zone', markerStem: 'tfz', hold: 15 },
  {
    type: 'technical',
    word: 'TECHNICAL ZONE',
    pickerLabel: 'Technical Zone',
    markerStem: 'technical_zone',
    hold: 3,
  },
  { type: 'parc_ferme', word: 'PARC FERMÉ', pickerLabel: 'Parc Fermé', markerStem: 'parc_ferme' },
  { type: 'custom', pickerLabel: 'Custom' },
]

const kinds = new Map<string, ZoneKind>(ZONE_KINDS.map((kind) => [kind.type, kind]))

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
  return ZONE_KINDS.flatMap((kind) => after.find((zone) => zone.type === kind.type) ?? [])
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
  const name = zone.type === 'custom' ? zone.label?.trim() : kinds.get(zone.type)?.word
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
    const stem = kinds.get(zone.type)?.markerStem
    return stem ? `${stem}_${zone.direction}` : []
  })
}
