/*
 * Runs long random series of edits, undos and redos on a program store and compares the serialized
 * route at both ends of the history. randomEdit commits one edit, drawn from a list that includes
 * planEdits; lateResult writes what is no step. The first test works in rounds on a large route
 * and also compares derived fields with those of the route opened anew. The second mixes late
 * results into many short series on small routes. The random numbers start from fixed values, so
 * that a failing series can be run again.
 */
import { describe, expect, it } from 'vitest'
import type { IconElement } from '@/model/elements'
import { catalogue } from '@/model/icons/catalogue'
import { allSafetyItems, createSafetyLabel } from '@/model/safety/items'
import { newWaypointIcon } from '@/model/waypointIcon'
import { trackOf } from '@/model/trackTypes'
import type { Format, Route, Waypoint } from '@/model/types'
import { deserialize } from '@/serializers/json/deserialize'
import { serialize } from '@/serializers/json/serialize'
import { createParticipantClass } from '@/utils/itinerary/eventInfo'
import { recalculateTrackTypes } from '@/utils/route/recalculation/trackTypes'
import type { ProgramStore } from '..'
import { createProgramStore } from '../createProgramStore'
import { icons } from '../../../test/fixtures/icons'
import { makeRoute, randomNumbers } from '../../../test/fixtures/makeRoute'
import { settle } from '../../../test/fixtures/settle'

/** What is typed beside the drawings: in the itinerary, the start sequence, section headers and the safety plan. */
function planEdits(store: ProgramStore, random: () => number, waypointId: number): (() => void)[] {
  const { roadbook } = store.state.roadbook
  // Gives whole numbers below the limit: 0.99 with a limit of 9 gives 8. A limit of 0 gives 0.
  const below = (limit: number) => Math.floor(random() * limit)
  // An empty list gives undefined in spite of the type, so lists that may be empty are checked
  // before the draw.
  const oneOf = <T>(list: readonly T[]) => list[below(list.length)]!
  const text = oneOf(['', `${below(99)}`])
  const waypoint = roadbook.waypoints[waypointId]!
  const headers = roadbook.waypoints.filter(({ sectionHeader }) => sectionHeader)
  const items = allSafetyItems(roadbook)
  const itemId = items.length ? oneOf(items).eId : ''
  const classes = roadbook.eventInfo?.classes ?? []
  // undefined is among the choices so that times are also taken away again.
  const time = oneOf([undefined, '0:15', '1:40'])
  // Values drawn above are fixed when this list is built; those drawn inside a function come only
  // if that edit is the one chosen. Building the list changes nothing in the store.
  return [
    () => store.commit('updateWaypoint', waypoint, { customAllotedTime: time, customMaxTime: time }),
    () =>
      store.commit('setWaypointStageSpeed', {
        waypointUuid: waypoint.t_uuid,
        speed: below(3) * 40,
        isDss: random() < 0.5,
      }),
    () =>
      headers.length &&
      store.commit('updateWaypointHeader', {
        waypointId: oneOf(headers).waypointid,
        field: oneOf(['day', 'section', 'tcStart', 'tcEnd', 'tcEndNumber', 'time'] as const),
        value: text,
      }),
    () => store.commit('setStageDate', oneOf(['', '2026-04-07'])),
    () => store.commit('setStageStartTime', oneOf(['', '08:30'])),
    () => store.commit('setStageSpeed', below(3) * 30),
    () => store.commit('setCarDueOffsetMinutes', below(9)),
    () =>
      store.commit('updateField', {
        path: `roadbook.${oneOf(['endlocation', 'sectionLabel'])}`,
        value: text,
      }),
    () => store.commit('addParticipantClass', createParticipantClass(text)),
    () => store.commit('reorderParticipantClasses', { fromIndex: 0, toIndex: below(classes.length) }),
    () =>
      store.commit('updateParticipantClass', {
        classId: classes[below(classes.length)]?.id ?? '',
        updates: { participantCount: below(99) },
      }),
    () => store.commit('deleteParticipantClass', classes[below(classes.length)]?.id ?? ''),
    () =>
      store.commit('updateWaypointSafetyData', {
        waypointId,
        safetyData: { postName: text, covers: [oneOf(roadbook.waypoints).t_uuid] },
      }),
    () => store.commit('addGeoSafetyItemToWaypoint', { waypointId, item: createSafetyLabel(44, 7, text) }),
    () => store.commit('addStageGeoSafetyItem', { item: createSafetyLabel(44, 7, text) }),
    () => store.commit('moveGeoSafetyItem', { itemId, lat: 44 + random(), lng: 7 }),
    () => store.commit('updateGeoSafetyItem', { itemId, updates: { name: text } }),
    () => store.commit('deleteStageGeoSafetyItem', { itemId }),
    () => store.commit('deleteGeoSafetyItemFromWaypoint', { waypointId, itemId }),
  ]
}

/** One undoable edit after another, as users mix them. */
function randomEdit(store: ProgramStore, random: () => number): void {
  const { roadbook: state } = store.state
  const { waypoints } = state.roadbook
  const below = (limit: number) => Math.floor(random() * limit)
  const oneOf = <T>(list: readonly T[]) => list[below(list.length)]!
  // Half the draws aim at shown waypoints, which would rarely be hit otherwise: the large route
  // asks for 60 among 2000 points. With none shown, position 0 is taken.
  const index = random() < 0.5 ? (oneOf(state.revisions.shown) ?? 0) : below(waypoints.length)
  // Just a position and whether it is shown, cast to a whole waypoint; about three in ten are
  // shown.
  const near = (fields: Partial<Waypoint> = {}) =>
    ({ lat: 44 + random(), lon: 7 + random(), show: random() < 0.3, ...fields }) as Waypoint
  const waypoint = waypoints[index]
  // Deletions can empty the route. Three new points then give the following edits something to
  // work on.
  if (!waypoint) return store.commit('appendWaypoints', [near(), near(), near()])

  // Several of the commands act on the selected waypoint and would do nothing without this.
  store.commit('waypointSelected', index)
  // The change is made on a deep copy: altering the stored record itself would bypass the history,
  // and undo could not bring the old values back. The copy is made only if this edit is drawn.
  const update = (change: (copy: Waypoint) => void) => () => {
    const copy = structuredClone(waypoint)
    change(copy)
    store.commit('updateWaypoint', copy)
  }
  // Each entry has the same chance, and a single one is run. Deletion has extra entries for both
  // ends of the route. Inserting slices of the existing waypoints puts the same records in twice,
  // which the check for unique identities relies on to be meaningful.
  const edits: (() => void)[] = [
    () => store.commit('insertWaypoint', near({ waypointid: index })),
    () => store.commit('insertWaypointsAt', { index, waypoints: waypoints.slice(index, index + 4) }),
    () => store.commit('appendWaypoints', [near(), near()]),
    () => store.commit('prependWaypoints', waypoints.slice(0, 2)),
    () => store.commit('deleteWaypoint', { index, selection: random() < 0.5 ? -1 : index + below(9) }),
    () => store.commit('deleteWaypoint', { index: 0, selection: below(30) }),
    () => store.commit('deleteWaypoint', { index: waypoints.length - 1, selection: -1 }),
    update((copy) => (copy.lat += 0.0001)),
    update((copy) => (copy.show = !copy.show)),
    update((copy) => copy.notes.elements.push({ type: 'Text', text: 'Stones', eId: `${random()}` })),
    update((copy) => {
      // The eId is drawn anew, as the same icon may be added many times and its elements must stay
      // distinguishable.
      const icon: IconElement = { ...oneOf(Object.values(icons)), type: 'Icon', eId: `${random()}` }
      const zones = [{ type: oneOf(['regroup', 'service'] as const), direction: 'out' as const }]
      // Covers an icon without options, one with a time and one with a zone.
      const options = oneOf([{}, { timeAllowed: 45 }, { zones }])
      copy.notes.elements.push({ ...icon, options })
    }),
    update((copy) => {
      const record = catalogue.findById(oneOf(Object.values(icons)).id)!
      copy.waypointIcon = newWaypointIcon({ ...record, system: true })
    }),
    update((copy) => {
      for (const element of copy.tulip.elements)
        if (element.type === 'Track') element.roadOut.typeId = below(5)
    }),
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
    () => store.commit('setETDistanceCapIcons', { type: oneOf(['cap', 'capA', 'distance'] as const) }),
    () => store.commit('removeETDistanceCapIcons', { waypoint, index: 1 }),
    () => store.commit('toggleRoadbookSetting', oneOf(['showHeadings', 'showHighlight'])),
    () => store.commit('toggleRoadbookUnits', oneOf(['metric', 'statute'])),
    () => store.commit('editRoadbookHeader', { property: 'name', text: `Stage ${below(99)}` }),
    ...planEdits(store, random, index),
  ]
  oneOf(edits)()
}

/** What comes by itself: no step, and nothing that an undo may lose. */
function lateResult(store: ProgramStore, random: () => number): void {
  const { waypoints } = store.state.roadbook.roadbook
  const waypointId = Math.floor(random() * waypoints.length)
  // An empty route has no last point, so recording starts from a fixed one.
  const last = waypoints.at(-1) ?? { lat: 45, lon: 7 }
  // At most 0.0003 degrees of latitude ahead, which is about 33 metres.
  const ahead = { lat: last.lat + random() * 0.0003, lon: last.lon, ele: null }
  const number = Math.floor(random() * 100)
  const results: (() => void)[] = [
    () => store.commit('appendTrackPoint', ahead),
    () => store.commit('markGpsWaypoint', ahead),
    () => store.commit('updateWaypointElevations', [{ wpId: waypointId, ele: number }]),
    () => store.commit('setCustomURL', { id: waypointId, customURL: `https://a.example/${number}` }),
    () => {
      // The empty record keeps the destructuring from throwing when the route has no waypoints;
      // the check below then ends the call.
      const { t_uuid, tulip } = waypoints[waypointId] ?? {}
      const road = { type: 'Road' as const, end: { x: number, y: 0 }, eId: `draft-${number}` }
      if (!t_uuid || !tulip) return
      // The draft replaces the whole tulip, so the present elements are taken along with the new
      // road.
      store.commit('putDraftedTulips', [{ t_uuid, tulip: { elements: [...tulip.elements, road] } }])
    },
  ]
  results[Math.floor(random() * results.length)]!()
}

/**
 * Fields with the t_ prefix that are left out of the comparison. t_computedKey, for one, counts
 * redraws and says nothing about the route.
 */
const NOT_DERIVED = new Set(['t_computedKey', 't_stageSpeed'])

/** The derived fields of every point and of its track, which no file holds. */
const derivedFields = ({ waypoints }: Route) =>
  waypoints.map((waypoint) => {
    const { roadIn, roadOut } = trackOf(waypoint.tulip)!
    const fields = Object.entries(waypoint).filter(
      ([field]) => field.startsWith('t_') && !NOT_DERIVED.has(field),
    )
    // The inherited track types sit inside the tulip, where the filter over the waypoint's own
    // fields does not reach, so they are added separately.
    return [Object.fromEntries(fields), roadIn.t_inheritedTrackType, roadOut.t_inheritedTrackType]
  })

/** The same roadbook saved and opened again. */
function openedAnew(route: Route): Route {
  // Going through text and back leaves no record shared with the live route, so later edits of one
  // cannot change the other.
  const { route: opened } = deserialize(serialize(route), catalogue)
  settle(opened)
  // derivedFields compares inherited track types too, so they are worked out for the opened route
  // before it is returned.
  recalculateTrackTypes(opened)
  return opened
}

describe('a long working day', () => {
  it.each<Format>(['cross_country', 'road_rally'])(
    'can be taken back to the first byte (%s)',
    (format) => {
      const random = randomNumbers(7)
      const store = createProgramStore()
      const { roadbook: state, view } = store.state
      const { commandHistory: history } = state
      // The made route is itself saved and opened once, so that the test starts from the form in
      // which a file gives it.
      const route = openedAnew(makeRoute({ points: 2000, waypoints: 60, format }))
      store.commit('setState', { roadbook: route })
      // These times are set before the history is reset, so they belong to the starting point and
      // are not undone.
      for (const waypointId of state.revisions.shown)
        store.commit('updateWaypointSafetyData', { waypointId, safetyData: { customAllotedTime: '0:20' } })

      for (let round = 0; round < 6; round++) {
        // Each round gets an empty history but goes on with the route as the last round left it.
        // Undoing everything therefore leads to the start of this round.
        history.reset(state, view)
        const first = serialize(state.roadbook)
        for (let edits = 0; edits < 95; edits++) {
          // About one edit in five is given the last step to amend, the others undefined, so both
          // ways of recording an edit are mixed.
          history.amend(random() < 0.2 ? history.lastStep : undefined, () => randomEdit(store, random))
          // Undo and redo are drawn independently, so either, both or neither may follow an edit.
          if (random() < 0.25) store.commit('undoEdit')
          if (random() < 0.15) store.commit('redoEdit')
        }
        const last = serialize(state.roadbook)
        // The number of edits will not do here, as some were undone, amended or had no effect.
        const steps = history.currentIndex
        const opened = openedAnew(state.roadbook)
        // Derived fields that were kept up to date edit by edit must equal those worked out for
        // the whole route at once.
        expect(derivedFields(state.roadbook)).toEqual(derivedFields(opened))
        // The warnings are in the user's language.
        const { trackColorWarnings } = state.roadbook
        expect(serialize({ ...opened, trackColorWarnings }) === last).toBe(true)

        while (history.canUndo()) store.commit('undoEdit')
        // Compared to a boolean, so that a failure does not print two serialized routes of 2000
        // points.
        expect(serialize(state.roadbook) === first).toBe(true)
        // Stops at the noted index instead of redoing all there is: a random undo near the end may
        // have left steps beyond it, which would lead past the last state.
        while (history.currentIndex < steps) store.commit('redoEdit')
        expect(serialize(state.roadbook) === last).toBe(true)

        const { waypoints } = state.roadbook
        // Mutations use waypointid as a position in the array, so after all undos and redos each
        // must still equal its index.
        expect(waypoints.every(({ waypointid }, index) => waypointid === index)).toBe(true)
        // A repeated identity would make the set smaller than the list, and lookups by t_uuid
        // ambiguous.
        expect(new Set(waypoints.map(({ t_uuid }) => t_uuid)).size).toBe(waypoints.length)
      }
      // On a machine that has other work, it takes its time.
    },
    90_000,
  )

  it.each<Format>(['cross_country', 'road_rally'])(
    'can be done again with all that came in between (%s)',
    (format) => {
      const random = randomNumbers(3)
      // With 12 points instead of 2000, edits, late results and undos meet at the same waypoints
      // far more often. Each day has its own store and 20 edits.
      for (let day = 0; day < 150; day++) {
        const store = createProgramStore()
        const { roadbook: state } = store.state
        const { commandHistory: history } = state
        store.commit('setState', { roadbook: makeRoute({ points: 12, waypoints: 4, format }) })
        for (let edits = 0; edits < 20; edits++) {
          randomEdit(store, random)
          // Placed between the edit and a possible undo, so that the undo must pass over a change
          // which is not in the history.
          if (random() < 0.5) lateResult(store, random)
          if (random() < 0.25) store.commit('undoEdit')
          if (random() < 0.15) store.commit('redoEdit')
        }
        const last = serialize(state.roadbook)
        const steps = history.currentIndex
        while (history.canUndo()) store.commit('undoEdit')
        // The starting state can only be read after undoing: late results are no steps and outlast
        // the undo, so it may differ from the route that was set at first.
        const first = serialize(state.roadbook)
        while (history.currentIndex < steps) store.commit('redoEdit')
        expect(serialize(state.roadbook) === last).toBe(true)
        // Undoing a second time shows that the redo left the steps fit to be taken back again, to
        // the same start.
        while (history.canUndo()) store.commit('undoEdit')
        expect(serialize(state.roadbook) === first).toBe(true)
      }
    },
  )
})
