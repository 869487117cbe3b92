import { phrase } from '@/configs/i18n'
import type { ControlZone, ZoneType } from '@/model/icons/iconRecord'

/** A hold that the regulations name for a zone's exit. */
export interface HoldSuggestion {
  minutes: number
  /** When it applies; a translation key. */
  label: string
  /** Where the regulations say so. */
  article: string
}

/**
 * Several figures depend on where the zone falls in the event, which only the author knows; so they
 * are offered, never forced.
 */
const SUGGESTIONS: Partial<Record<ZoneType, readonly HoldSuggestion[]>> = {
  service: [
    { minutes: 15, label: phrase('after an overnight regroup'), article: 'WRC 57.2.1' },
    { minutes: 30, label: phrase('between two groups of stages'), article: 'WRC 57.2.2' },
    { minutes: 45, label: phrase('end of a section, before an overnight regroup'), article: 'WRC 57.2.3' },
    { minutes: 10, label: phrase('optional, before the finish'), article: 'WRC 57.2.4' },
  ],
  technical: [
    { minutes: 3, label: phrase('before a 30-minute service'), article: 'WRC 57.2.2' },
    { minutes: 10, label: phrase('in parc fermé, or before the finish service'), article: 'WRC 57.2.3-.4' },
  ],
  remote_service: [{ minutes: 20, label: phrase('fixed for a remote service zone'), article: 'WRC 60.2' }],
  tfz: [{ minutes: 15, label: phrase('fixed for a tyre fitting zone'), article: 'WRC 60.1' }],
  flexi_service: [{ minutes: 45, label: phrase('fixed for a flexi-service'), article: 'WRC 59' }],
}

/** Minutes that crews are held at a zone's exit unless its author says otherwise. */
const HOLDS: Readonly<Partial<Record<ZoneType, number>>> = {
  service: 30,
  flexi_service: 45,
  remote_service: 20,
  tfz: 15,
  technical: 3,
}

const exits = (zones: readonly ControlZone[] | undefined): ControlZone[] =>
  (zones ?? []).filter((zone) => zone.direction === 'out')

/** The hold in minutes that a control starts with: the longer one where it is the exit of two zones. */
export function regulationHoldMinutes(zones: readonly ControlZone[] | undefined): number | null {
  const holds = exits(zones).flatMap(({ type }) => HOLDS[type] ?? [])
  return holds.length ? Math.max(...holds) : null
}

/** Each figure once, with the first reason for it. */
export function zoneTimeSuggestions(zones: readonly ControlZone[] | undefined): HoldSuggestion[] {
  const offered = new Map<number, HoldSuggestion>()
  for (const { type } of exits(zones))
    for (const suggestion of SUGGESTIONS[type] ?? [])
      if (!offered.has(suggestion.minutes)) offered.set(suggestion.minutes, suggestion)
  return [...offered.values()]
}
