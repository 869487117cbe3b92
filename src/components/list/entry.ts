import { computed, type ComputedRef } from 'vue'
import type { Format, RouteSettings, Waypoint } from '@/model/types'
import { useStore } from '@/stores/useStore'
import { sameData } from '@/utils/data/sameData'

/**
 * An entry of the roadbook, for its row and the parts of it. They get the same `Entry` for as long as
 * they live and read the newest record off it: an edit early in the route changes all records after
 * it, and so draws again only those parts whose own output depends on it.
 */
export interface Entry {
  readonly waypoint: Waypoint
  readonly settings: RouteSettings
  readonly format: Format
  readonly selected: boolean
}

export function useEntry(row: { uuid: string; format: Format; selected: boolean }): Entry {
  const { roadbook } = useStore().state
  const { revisions } = roadbook
  const waypoint = computed((before?: Waypoint) => {
    void revisions.waypoint(row.uuid)
    // A deleted waypoint's row goes a moment after it.
    return roadbook.roadbook.waypoints[revisions.indexOf(row.uuid)] ?? before!
  })
  const settings = computed(() => {
    void revisions.settings
    return roadbook.roadbook.settings
  })
  return {
    get waypoint() {
      return waypoint.value
    },
    get settings() {
      return settings.value
    },
    get format() {
      return row.format
    },
    get selected() {
      return row.selected
    },
  }
}

/** Works out data to draw from. While an edit leaves it as it is, nothing is drawn again. */
export function computedData<T extends object>(workOut: () => T): ComputedRef<T> {
  return computed((before?: T) => {
    const now = workOut()
    return before && sameData(now, before) ? before : now
  })
}
