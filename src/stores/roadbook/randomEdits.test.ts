import { describe, expect, it } from 'vitest'
import { makeRoute, randomNumbers } from '../../../test/fixtures/makeRoute'
import type { Format, Waypoint } from '../../model/types'
import { serialize } from '../../serializers/native/serialize'
import { createProgramStore, type ProgramStore } from '..'

/** The recalculation that follows every edit, undo and redo. */
function settle(store: ProgramStore): void {
  store.commit('recalculateDistances')
  store.commit('recalculateTrackTypes')
}

/** One undoable edit after another, as users mix them. */
function randomEdit(store: ProgramStore, random: () => number): void {
  const { roadbook: state } = store.state
  const { waypoints } = state.roadbook
  const below = (limit: number) => Math.floor(random() * limit)
  const index = below(waypoints.length)
  const near = (fields: Partial<Waypoint> = {}) =>
    ({ lat: 44 + random(), lon: 7 + random(), show: random() < 0.3, ...fields }) as Waypoint
  const waypoint = waypoints[index]
  if (!waypoint) return store.commit('appendWaypoints', [near(), near(), near()])

  store.commit('waypointSelected', index)
  const edits: (() => void)[] = [
    () => store.commit('insertWaypoint', near({ waypointid: index })),
    () => store.commit('insertWaypointsAt', { index, waypoints: waypoints.slice(index, index + 4) }),
    () => store.commit('appendWaypoints', [near(), near()]),
    () => store.commit('prependWaypoints', waypoints.slice(0, 2)),
    () => store.commit('deleteWaypoint', { index, selection: random() < 0.5 ? -1 : index + below(9) }),
    () => store.commit('deleteWaypoint', { index: 0, selection: -1 }),
    () => {
      const edited = structuredClone(waypoint)
      edited.lat += 0.0001
      edited.notes.elements.push({ type: 'Text', text: 'Stones', eId: `${random()}` })
      edited.tulip.elements.splice(1, 1)
      store.commit('updateWaypoint', edited)
    },
    () => random() < 0.2 && store.commit('reverseTrack'),
    () => store.commit('unsetWaypointIcon'),
    () => store.commit('toggleWaypointShowCap'),
    () => store.commit('toggleWaypointShowGpsWithId', index),
    () => store.commit('toggleWaypointShowTick'),
    () => store.commit('setWaypointShowNumber', random() < 0.5),
    () => store.commit('rotateWaypointTick', index),
    () => store.commit('toggleGravel', { wpId: index, gravel: { top: 1, bottom: 2 } }),
    () => store.commit('shiftSignalStrength', waypoint),
    () => store.commit('resetTulip'),
    () => store.commit('deleteWaypointCustomURL'),
    () => store.commit('setETDistanceCapIcons', { type: random() < 0.5 ? 'capA' : 'distance' }),
    () => store.commit('removeETDistanceCapIcons', { waypoint, index: 1 }),
    () => store.commit('toggleRoadbookSetting', random() < 0.5 ? 'showHeadings' : 'showHighlight'),
    () => store.commit('toggleRoadbookUnits', random() < 0.5 ? 'metric' : 'statute'),
    () => store.commit('editRoadbookHeader', { property: 'name', text: `Stage ${below(99)}` }),
  ]
  edits[below(edits.length)]!()
}

describe('a long working day', () => {
  it.each<Format>(['cross_country', 'road_rally'])('can be taken back to the first byte (%s)', (format) => {
    const random = randomNumbers(7)
    const store = createProgramStore()
    const { roadbook: state, view } = store.state
    const { commandHistory: history } = state
    store.commit('setState', { roadbook: makeRoute({ points: 300, waypoints: 40, format }) })
    settle(store)
    const step = (direction: 'undo' | 'redo') => (history[direction](), settle(store))

    for (let round = 0; round < 6; round++) {
      history.reset(state, view)
      const first = serialize(state.roadbook)
      for (let edits = 0; edits < 95; edits++) {
        randomEdit(store, random)
        settle(store)
        if (random() < 0.25) step('undo')
        if (random() < 0.15) step('redo')
      }
      const last = serialize(state.roadbook)
      const steps = history.currentIndex

      while (history.canUndo()) step('undo')
      expect(serialize(state.roadbook) === first).toBe(true)
      while (history.currentIndex < steps) step('redo')
      expect(serialize(state.roadbook) === last).toBe(true)

      const { waypoints } = state.roadbook
      expect(waypoints.every(({ waypointid }, index) => waypointid === index)).toBe(true)
      expect(new Set(waypoints.map(({ t_uuid }) => t_uuid)).size).toBe(waypoints.length)
    }
  })
})
