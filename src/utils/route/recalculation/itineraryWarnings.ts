/*
 * Walks the shown waypoints in order and reports zones without a duration, section headers without
 * a time and time controls that stand where none belongs. A stage rally gets a second walk, which
 * pairs stage starts with finishes and reports finishes without a stage time. Both add to one
 * list, so the second walk's warnings follow all of the first's.
 */
import type { TrackColorWarning, Units, Waypoint } from '@/model/types'
import type { EventType } from '@/types/itinerary'
import { closesStage, closesZone, isZoneStart, opensStage } from '@/utils/controls/actions'
import { effectivePaceFor } from '@/utils/itinerary/pace'
import { parseDuration } from '@/utils/itinerary/clockTexts'
import { speedUnitLabel } from '@/utils/itinerary/unitLabels'
import { describeWaypointControls, getWaypointActions } from '@/utils/controls/waypointActions'
import { collectWaypointIcons, getIconWithTimeOption } from '@/utils/controls/waypointIcons'
import type { RecalculationContext } from './context'

/** Controls and sections whose times are missing or contradict each other, along the shown waypoints. */
export function itineraryWarnings(
  shown: readonly Waypoint[],
  eventType: EventType,
  units: Units,
  { translate }: RecalculationContext,
): TrackColorWarning[] {
  const warnings: TrackColorWarning[] = []
  const warn = (type: string, waypoint: Waypoint, ordinal: number, message: string): void => {
    warnings.push({ type, scope: 'itinerary', waypointId: waypoint.waypointid, ordinal, message })
  }
  let noTimeMessage: ((n: number) => string) | undefined

  // A stage restarts after a held zone, where a time control would hold the crews twice.
  let heldBefore = false
  // The checks are independent, so one waypoint can give several warnings, all under its number
  // among the shown ones.
  shown.forEach((waypoint, index) => {
    const n = index + 1
    const actions = getWaypointActions(waypoint)
    // Only the first zone start of a waypoint is looked at.
    const opening = actions.find(isZoneStart)
    const endsZone = closesZone(actions)

    if (opening && !getIconWithTimeOption(waypoint, opening)) {
      const kind = opening === 'OpenTransfer' ? translate('Transfer') : translate('Neutralization')
      const message = translate(
        'Waypoint #{{n}} — Start {{kind}} Has No Time Allowed — Right-Click the Icon and Set Time.',
        { n, kind },
      )
      warn('zone_without_duration', waypoint, n, message)
    }
    // A time that parses to zero counts as missing.
    if (waypoint.sectionHeader && !parseDuration(waypoint.sectionHeader.time)) {
      // Filled at the first header without a time, so a day with all its times set never works out
      // a pace.
      noTimeMessage ??= sectionWithoutTime(shown, units, translate)
      warn('section_without_time', waypoint, n, noTimeMessage(n))
    }
    if (actions.includes('TC')) {
      // The message is the same for the three cases below; only the type tells them apart, and a
      // waypoint that meets two of them is reported twice.
      const surplus = (type: string): void => {
        const controls = describeWaypointControls(waypoint, translate)
        const message = translate('Waypoint #{{n}} — {{controls}} — Remove the Time Control.', {
          n,
          controls,
        })
        warn(type, waypoint, n, message)
      }
      if (endsZone) surplus('control_at_zone_finish')
      if (closesStage(actions)) surplus('control_at_stage_finish')
      // Reads the flag before this waypoint changes it, so only a zone that closed earlier counts:
      // a zone finish at 4 and a control with a stage start at 6 give a warning at 6.
      if (heldBefore && actions.includes('OpenSS')) surplus('control_at_restart')
    }
    if (endsZone) heldBefore = true
    // Comes last, so a waypoint that ends a zone and also opens or closes a stage leaves the flag
    // off. Waypoints without either leave it as it was.
    if (actions.includes('OpenSS') || actions.includes('CloseSS')) heldBefore = false
  })

  if (eventType === 'StageRally')
    for (const { waypoint, n } of stagesWithoutTime(shown)) {
      const message = translate(
        'Waypoint #{{n}} — Special Stage Finish Has No Estimated Stage Time — Right-Click the Finish Flag and Set It.',
        { n },
      )
      warn('stage_without_time', waypoint, n, message)
    }
  return warnings
}

/** Works out the pace once, however many headers ask for it. */
function sectionWithoutTime(
  shown: readonly Waypoint[],
  units: Units,
  translate: RecalculationContext['translate'],
): (n: number) => string {
  // The pace comes from all shown waypoints, not from the section in question, so one text fits
  // each header but for its number.
  const { speed, source } = effectivePaceFor(shown, units)
  const pace = `${Math.round(speed)} ${speedUnitLabel(units)}`
  return (n) =>
    source === 'derived'
      ? translate(
          'Waypoint #{{n}} — Section Header Has No Time Allowed — Paced at {{pace}} From Your Other Sections Until You Add TIME ALLOWED in the Section Header.',
          { n, pace },
        )
      : translate(
          'Waypoint #{{n}} — Section Header Has No Time Allowed — Assumed {{pace}} Until You Add TIME ALLOWED in the Section Header.',
          { n, pace },
        )
}

/**
 * Reports a finish only if a start came before it, so a stray finish flag stays silent.
 */
function stagesWithoutTime(shown: readonly Waypoint[]): { waypoint: Waypoint; n: number }[] {
  let inStage = false
  return shown.flatMap((waypoint, index) => {
    const actions = getWaypointActions(waypoint)
    // A waypoint that both opens and closes a stage counts as a start.
    if (opensStage(actions)) {
      inStage = true
      return []
    }
    if (!closesStage(actions)) return []
    // Kept before the reset, so with a start at 2 and finishes at 5 and 6, only 5 can be reported.
    const finishes = inStage
    inStage = false
    // One positive stage time on any icon of the waypoint is enough; null, absent and 0 count as
    // none.
    const isTimed = collectWaypointIcons(waypoint).some(({ options }) => (options?.stageTime ?? 0) > 0)
    return finishes && !isTimed ? [{ waypoint, n: index + 1 }] : []
  })
}
