/*
 * Turns recorded positions into commits on the store, and tells for each mark whether an entry
 * came of it. The route object taken at the start is the key: once another is open, track points
 * are dropped and marks return false.
 */
import type { RecordingSink } from '@/utils/gps/recordingEngine'
import type { ProgramStore } from '..'

/** Writes a drive to the end of the roadbook that is open now, and into no other. */
export function recordingSink(store: ProgramStore): RecordingSink {
  const { roadbook } = store.state
  const route = roadbook.roadbook
  const isOpen = () => roadbook.roadbook === route
  return {
    appendTrackPoint({ lat, lon }, ele) {
      if (isOpen()) store.commit('appendTrackPoint', { lat, lon, ele })
    },
    markWaypoint({ lat, lon }, ele) {
      if (!isOpen()) return false
      // The longer list proves that the mark was taken: 4 entries before and 4 after give false.
      const before = roadbook.revisions.shown.length
      store.commit('markGpsWaypoint', { lat, lon, ele })
      const { shown } = roadbook.revisions
      if (shown.length <= before) return false
      store.commit('gpsBumpMarkSeq')
      store.commit('waypointSelected', shown.at(-1)!)
      store.commit('scrollRoadbookTo', shown.at(-1)!)
      return true
    },
  }
}
