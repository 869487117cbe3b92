import { parseDuration } from '@/utils/itinerary/clockTexts'
import type { EntryDraft } from './entries'

/**
 * What is left to drive of stages and sections, from the end of the route backwards. Legs are summed, not printed
 * distances, which restart on the way. Only a road rally tells it at each entry; the signs at the ends of a stage
 * tell its length in every discipline.
 */
export function measureSections(entries: readonly EntryDraft[], isRoadRally: boolean): void {
  let toStageFinish: number | null = null
  let toNextHeader = 0
  for (const { waypoint, tags, leg } of entries.toReversed()) {
    if (!waypoint.t_ss) toStageFinish = null
    else if (toStageFinish === null || tags.ass) toStageFinish = 0
    waypoint.t_ssDistanceCountdown = isRoadRally ? (toStageFinish ?? undefined) : undefined
    waypoint.t_ssDistanceToNextSSCountdown = isRoadRally ? toNextHeader : undefined

    const header = waypoint.sectionHeader
    if (header) {
      const minutes = parseDuration(header.time) ?? 0
      header.t_ss_distance = toStageFinish ?? undefined
      header.t_distance = toNextHeader
      header.t_average = minutes > 0 ? toNextHeader / (minutes / 60) : 0
      toNextHeader = 0
    }
    toNextHeader += leg
    if (toStageFinish !== null) toStageFinish += leg
  }
}
