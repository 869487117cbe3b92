/*
 * Sets the dates, times and speeds of a stage and its start sequence with the participant classes.
 * Empty input removes a field rather than storing a blank. Changes to the start sequence go
 * through changeEventInfo, which replaces the whole record by a merged copy. The edits are wrapped
 * in asSteps, except the one for expanding the start sequence, which is added afterwards.
 */
import type { Route } from '@/model/types'
import type { MutationTree } from '@/stores/store'
import type { EventInfo } from '@/types/itinerary'
import { createDefaultEventInfo } from '@/utils/itinerary/eventInfo'
import { getEventType } from '@/utils/itinerary/eventType'
import { roadSpeedOf, stageSpeedOf, withRoadSpeed } from '@/utils/itinerary/roadSpeed'
import { asSteps, type EditedRoute } from '../asSteps'
import { changeWaypoint, findWaypoint } from '../changeWaypoint'
import type { RoadbookState, StageMutations } from '../types'

type StageField = 'stageStartTime' | 'stageDate' | 'stageSpeed' | 'carDueOffsetMinutes'

/** Sets a field of the route; one without a value is left out of the file. */
function setOrRemove<F extends StageField>(state: EditedRoute, field: F, value: Route[F] | ''): void {
  // A 0 is kept here; callers for whom it means no value must turn it into undefined first.
  if (value === undefined || value === '') delete state.roadbook[field]
  else state.roadbook[field] = value as Route[F]
}

/** The start sequence; a roadbook without one gets that of its discipline. */
function eventInfoOf({ roadbook }: EditedRoute): EventInfo {
  // The default is written into the route, not just returned, so reading can add a start sequence.
  return (roadbook.eventInfo ??= createDefaultEventInfo(getEventType(roadbook.current_style)))
}

function changeEventInfo(state: EditedRoute, fields: Partial<EventInfo>): void {
  state.roadbook.eventInfo = { ...eventInfoOf(state), ...fields }
}

const edits = asSteps<Omit<StageMutations, 'toggleEventInfoExpanded'>>({
  setStageStartTime: (state, time) => setOrRemove(state, 'stageStartTime', time),
  setStageDate: (state, date) => setOrRemove(state, 'stageDate', date),
  // A speed of 0 counts as none and takes the field out.
  setStageSpeed: (state, speed) => setOrRemove(state, 'stageSpeed', speed || undefined),
  // Unlike a speed, 0 minutes is a value of its own and is kept; -1 or NaN fails the comparison
  // and removes the field.
  setCarDueOffsetMinutes: (state, minutes) =>
    setOrRemove(state, 'carDueOffsetMinutes', minutes >= 0 ? minutes : undefined),
  setCrewArrivalTime(state, { waypointId, time }) {
    changeWaypoint(state, waypointId, { crewArrivalTime: time || undefined })
  },
  setWaypointStageSpeed(state, { waypointUuid, speed, isDss }) {
    const index = findWaypoint(state, waypointUuid)
    const waypoint = state.roadbook.waypoints[index]
    if (!waypoint) return
    // Null, 0 and negative speeds all mean that the waypoint has no speed of its own.
    const own = speed && speed > 0 ? speed : undefined
    const before = isDss ? stageSpeedOf(waypoint) : roadSpeedOf(waypoint)
    // The speed before may be null, which must equal undefined here, or clearing an absent speed
    // would be written as a change.
    if (own === (before ?? undefined)) return
    const fields = isDss
      ? { safetyData: { ...waypoint.safetyData, dssCustomSpeed: own } }
      : withRoadSpeed(waypoint, own)
    changeWaypoint(state, index, fields)
  },

  updateEventInfoField: (state, { field, value }) => changeEventInfo(state, { [field]: value }),
  addParticipantClass: (state, participants) =>
    changeEventInfo(state, { classes: [...eventInfoOf(state).classes, participants] }),
  updateParticipantClass(state, { classId, updates }) {
    const { classes } = eventInfoOf(state)
    // An unknown id leaves the classes alone; otherwise map would return an equal list and store
    // it as a change.
    if (!classes.some(({ id }) => id === classId)) return
    changeEventInfo(state, {
      classes: classes.map((entry) => (entry.id === classId ? { ...entry, ...updates } : entry)),
    })
  },
  deleteParticipantClass(state, classId) {
    // Reads the record directly, not through eventInfoOf, which would create a default start
    // sequence just to find nothing to delete.
    const classes = state.roadbook.eventInfo?.classes
    if (!classes?.some(({ id }) => id === classId)) return
    changeEventInfo(state, { classes: classes.filter(({ id }) => id !== classId) })
  },
  reorderParticipantClasses(state, { fromIndex, toIndex }) {
    // splice works in place, so it needs a copy; the list in the route must stay as it was until
    // changeEventInfo replaces it.
    const classes = [...(state.roadbook.eventInfo?.classes ?? [])]
    const moved = classes[fromIndex]
    // Either position outside the list ends the call, so an empty list is never reordered.
    if (!moved || !classes[toIndex]) return
    classes.splice(fromIndex, 1)
    // toIndex counts in the list without the moved class, which therefore ends exactly there: A B
    // C from 0 to 2 becomes B C, then B C A.
    classes.splice(toIndex, 0, moved)
    changeEventInfo(state, { classes })
  },
})

export const stageMutations: MutationTree<RoadbookState, StageMutations> = {
  ...edits,
  // Stored, but nothing to take back.
  toggleEventInfoExpanded: (state) => changeEventInfo(state, { isExpanded: !eventInfoOf(state).isExpanded }),
}
