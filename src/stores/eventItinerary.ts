/*
 * Keeps the rows of an event's itinerary and recalculates their order and times. Actions read the
 * present rows, let the helpers of eventProgramme work out a new list and commit it. The mutations
 * replace the list and do not alter it in place, because the state is only shallowly reactive: a
 * change inside the array or a row would go unnoticed. New lists pass through setRows, which also
 * stamps the time; clearing goes around it.
 */
import { shallowReactive } from 'vue'
import type { ParticipantClass } from '@/types/itinerary'
import {
  createEventItineraryRow,
  renumbered,
  startListOf,
  syncProgramme,
  withDueTimesAfter,
  type EventItineraryRow,
  type ProgrammeDay,
  type StartListEntry,
} from '@/utils/itinerary/eventProgramme'
import type { ProgramStore } from '.'
import type { ActionTree, Module, MutationTree } from './store'

export interface EventItineraryState {
  rows: readonly EventItineraryRow[]
  isOpen: boolean
  /** Milliseconds since 1970. */
  lastUpdatedAt: number
}

interface Mutations {
  setRows(rows: readonly EventItineraryRow[]): void
  addRow(row: EventItineraryRow): void
  updateRow(change: { id: string; updates: Partial<EventItineraryRow> }): void
  removeRow(id: string): void
  /** Rows that are not listed are dropped. */
  reorderRows(ids: readonly string[]): void
  setIsOpen(isOpen: boolean): void
  clearItinerary(): void
}

interface NewEntry {
  eventId: string
  rowType: string
  dayNumber: number
  afterRowId?: string
  locationName?: string
}

interface Actions {
  loadItinerary(stored: { rows?: readonly EventItineraryRow[] }): void
  saveItinerary(): EventItineraryRow[]
  syncFromTree(programme: { days: readonly ProgrammeDay[]; eventId: string }): void
  addItineraryOnlyEntry(entry: NewEntry): void
  removeStageRows(stageId: string): void
  updateTimeAndRecalculate(change: {
    rowId: string
    field: keyof EventItineraryRow
    value: string | number
  }): void
  generateStartList(sequence: {
    firstStartTime?: string
    classes: readonly ParticipantClass[]
    gapBetweenClassesMinutes?: number
  }): StartListEntry[]
  clear(): void
}

/**
 * Puts the module's name before each key, so that setRows is committed as
 * 'eventItinerary/setRows'.
 */
export type EventItineraryMutations = { [K in keyof Mutations as `eventItinerary/${K}`]: Mutations[K] }
export type EventItineraryActions = { [K in keyof Actions as `eventItinerary/${K}`]: Actions[K] }

function setRows(state: EventItineraryState, rows: readonly EventItineraryRow[]): void {
  state.rows = rows
  state.lastUpdatedAt = Date.now()
}

const mutations: MutationTree<EventItineraryState, Mutations> = {
  setRows,
  // Sorts a copy and renumbers nothing. A row whose number is already taken lands behind the one
  // that has it.
  addRow: (state, row) =>
    setRows(
      state,
      [...state.rows, row].sort((a, b) => a.sequenceNumber - b.sequenceNumber),
    ),
  updateRow(state, { id, updates }) {
    // An unknown id changes nothing, not even lastUpdatedAt.
    if (state.rows.some((row) => row.id === id))
      setRows(
        state,
        state.rows.map((row) => (row.id === id ? { ...row, ...updates } : row)),
      )
  },
  removeRow: (state, id) => setRows(state, renumbered(state.rows.filter((row) => row.id !== id))),
  // The order of the ids becomes the order of the rows. An id without a row yields an empty array,
  // which flatMap drops; ids must be distinct, as one listed twice brings its row in twice.
  reorderRows: (state, ids) =>
    setRows(state, renumbered(ids.flatMap((id) => state.rows.find((row) => row.id === id) ?? []))),
  setIsOpen: (state, isOpen) => void (state.isOpen = isOpen),
  // Back to the state at the start, so lastUpdatedAt becomes 0 and not the time of clearing.
  clearItinerary: (state) => void Object.assign(state, { rows: [], isOpen: false, lastUpdatedAt: 0 }),
}

const rowsOf = (store: ProgramStore) => store.state.eventItinerary.rows

const actions: ActionTree<ProgramStore, Actions> = {
  loadItinerary: (store, { rows = [] }) => store.commit('eventItinerary/setRows', rows),
  // Stores nothing itself: the caller gets a new array, but its rows are still the store's own
  // objects.
  saveItinerary: (store) => [...rowsOf(store)],
  syncFromTree: (store, { days, eventId }) =>
    store.commit('eventItinerary/setRows', syncProgramme(rowsOf(store), days, eventId)),
  addItineraryOnlyEntry(store, { eventId, rowType, dayNumber, afterRowId, locationName = '' }) {
    const rows = [...rowsOf(store)]
    const after = rows.findIndex(({ id }) => id === afterRowId)
    // Without afterRowId, or with one that no row has, the entry goes to the end. Behind the first
    // of three rows it gets position 1 and sequence number 2.
    const position = after < 0 ? rows.length : after + 1
    rows.splice(
      position,
      0,
      createEventItineraryRow(eventId, rowType, dayNumber, position + 1, { locationName }),
    )
    store.commit('eventItinerary/setRows', renumbered(rows))
  },
  // Rows that belong to no stage have another stageInstanceId, or none, and stay.
  removeStageRows: (store, stageId) =>
    store.commit(
      'eventItinerary/setRows',
      renumbered(rowsOf(store).filter(({ stageInstanceId }) => stageInstanceId !== stageId)),
    ),
  updateTimeAndRecalculate(store, { rowId, field, value }) {
    const position = rowsOf(store).findIndex(({ id }) => id === rowId)
    if (position < 0) return
    const rows = rowsOf(store).map((row) => (row.id === rowId ? { ...row, [field]: value } : row))
    // Only these two fields shift later due times; any other edit leaves the other rows alone. The
    // position found above still holds, since map keeps the order.
    const moves = field === 'timeDue' || field === 'allotedTimeMinutes'
    store.commit('eventItinerary/setRows', moves ? withDueTimesAfter(rows, position) : rows)
  },
  // Only calculates: the store is neither read nor changed.
  generateStartList: (_store, { firstStartTime, classes, gapBetweenClassesMinutes = 0 }) =>
    startListOf(classes, firstStartTime, gapBetweenClassesMinutes),
  clear: (store) => store.commit('eventItinerary/clearItinerary'),
}

/** The programme of an event of several days. No view shows it yet. */
export const createEventItineraryModule = () =>
  ({
    state: shallowReactive<EventItineraryState>({ rows: [], isOpen: false, lastUpdatedAt: 0 }),
    mutations,
    actions,
    namespaced: true,
  }) satisfies Module
