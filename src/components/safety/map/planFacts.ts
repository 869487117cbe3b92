import { computed, type ComputedRef } from 'vue'
import { t } from '@/configs/i18nPage'
import { findGeoSafetyItem } from '@/model/safety/items'
import type { SafetyAreaItem } from '@/model/safety/types'
import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { safetyPlanChecklist, type SafetyChecklistEntry } from '@/utils/safetyPlan/checklist'
import { coveredBy } from '@/utils/safetyPlan/posts'
import { isSpectatorArea } from '@/utils/safetyPlan/spectatorAreas'

export interface SelectedArea {
  item: SafetyAreaItem
  /** Of the waypoint that holds it, or -1. */
  waypointIndex: number
}

/** What the planner's panels read of the open roadbook, worked out once for all of them. */
export interface PlanFacts {
  /** Position of the post that the selected waypoint belongs to, or -1. */
  postIndex: ComputedRef<number>
  post: ComputedRef<Waypoint | undefined>
  /** What the plan still needs. */
  attention: ComputedRef<SafetyChecklistEntry[]>
  /** The spectator area that is selected. */
  area: ComputedRef<SelectedArea | undefined>
}

export function planFacts({ state: { roadbook, view } }: ProgramStore): PlanFacts {
  const postIndex = computed(() => {
    void roadbook.revisions.waypoints
    const { selectedWptId } = roadbook
    if (selectedWptId < 0) return -1
    const covering = coveredBy(roadbook.roadbook.waypoints, selectedWptId)
    return covering < 0 ? selectedWptId : covering
  })
  return {
    postIndex,
    post: computed(() => {
      void roadbook.revisions.waypoints
      return roadbook.roadbook.waypoints[postIndex.value]
    }),
    attention: computed(() => {
      void roadbook.revisions.route
      return safetyPlanChecklist(roadbook.roadbook, t)
    }),
    area: computed(() => {
      void roadbook.revisions.route
      const { geoSafetySelectedItemId: eId } = view
      const { item, waypointIndex = -1 } = (eId && findGeoSafetyItem(roadbook.roadbook, eId)) || {}
      return item && isSpectatorArea(item) ? { item, waypointIndex } : undefined
    }),
  }
}
