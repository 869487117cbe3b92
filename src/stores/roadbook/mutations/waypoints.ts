/*
 * Turns edits of waypoints into commands and has the command history execute them. Three helpers
 * wrap a command factory as a mutation: one passes the payload on, one puts the selected position
 * first, and one takes a given position or else the selected one. Mutations that also need a
 * setting or the box selection read it from the state themselves. No waypoint is written here
 * directly.
 */
import type { MutationTree } from '@/stores/store'
import { appendWaypointsCommand } from '@/utils/route/commands/appendWaypoints'
import type { Command } from '@/utils/route/commands/command'
import { deleteBboxSelectionCommand } from '@/utils/route/commands/deleteBboxSelection'
import { deleteWaypointCommand } from '@/utils/route/commands/deleteWaypoint'
import { insertWaypointCommand } from '@/utils/route/commands/insertWaypoint'
import { insertWaypointsAtCommand } from '@/utils/route/commands/insertWaypointsAt'
import { prependWaypointsCommand } from '@/utils/route/commands/prependWaypoints'
import { resetTulipCommand } from '@/utils/route/commands/resetTulip'
import { reverseTrackCommand } from '@/utils/route/commands/reverseTrack'
import { rotateWaypointTickCommand } from '@/utils/route/commands/rotateWaypointTick'
import { setWaypointShowNumberCommand } from '@/utils/route/commands/setWaypointShowNumber'
import { shiftSignalStrengthCommand } from '@/utils/route/commands/shiftSignalStrength'
import { toggleGravelCommand } from '@/utils/route/commands/toggleGravel'
import { toggleWptPropertyCommand, toggleWptPropertyWithFlag } from '@/utils/route/commands/toggleWptProperty'
import { unsetWaypointIconCommand } from '@/utils/route/commands/unsetWaypointIcon'
import { updateWaypointCommand } from '@/utils/route/commands/updateWaypoint'
import { givenOrSelected } from '../changeWaypoint'
import type { RoadbookState, WaypointMutations } from '../types'

/**
 * The helpers infer Args from the command factory, so a mutation's payload is typed by the
 * parameters of its command.
 */
type Edit<Args extends unknown[]> = (state: RoadbookState, ...args: Args) => void

/** The mutation that runs a command for what it is given. */
const undoable =
  <Args extends unknown[]>(command: (...args: Args) => Command): Edit<Args> =>
  (state, ...args) =>
    state.commandHistory.executeCommand(command(...args))

/** The same for the selected waypoint; nothing happens while none is selected. */
const onSelected =
  <Args extends unknown[]>(command: (index: number, ...args: Args) => Command): Edit<Args> =>
  (state, ...args) => {
    // Read when the mutation runs, not when the table below is built. A selection of -1 finds no
    // waypoint, so no command is made and the history gets no step.
    const index = state.selectedWptId
    if (state.roadbook.waypoints[index]) state.commandHistory.executeCommand(command(index, ...args))
  }

/** The same for a given position, or for the selected waypoint when there is none. */
const onGivenOrSelected =
  (command: (index: number) => Command): Edit<[index?: number]> =>
  (state, index) => {
    // The position is checked after the choice, so a given one outside the route is ignored just
    // like a missing selection.
    const at = givenOrSelected(state, index)
    if (state.roadbook.waypoints[at]) state.commandHistory.executeCommand(command(at))
  }

/**
 * A mutation takes a single payload, so where a command wants two arguments, an arrow function
 * takes the payload apart first. Note the order for insertWaypointsAt: the waypoints go first,
 * then the index.
 */
export const waypointMutations: MutationTree<RoadbookState, WaypointMutations> = {
  insertWaypoint: undoable(insertWaypointCommand),
  insertWaypointsAt: undoable(({ index, waypoints }) => insertWaypointsAtCommand(waypoints, index)),
  appendWaypoints: undoable(appendWaypointsCommand),
  prependWaypoints: undoable(prependWaypointsCommand),
  deleteWaypoint: undoable(({ index, selection }) => deleteWaypointCommand(index, selection)),
  // The positions come from the state at the time of the call, not from the payload.
  deleteBoundingBoxSelection: ({ commandHistory, boundingBoxSelection }) =>
    commandHistory.executeCommand(deleteBboxSelectionCommand(boundingBoxSelection)),
  updateWaypoint: undoable(updateWaypointCommand),
  reverseTrack: undoable(reverseTrackCommand),

  unsetWaypointIcon: onSelected(unsetWaypointIconCommand),
  toggleWaypointShowCap: onSelected((index) => toggleWptPropertyCommand(index, 'showHeading')),
  toggleWaypointShowGps: onSelected((index) => toggleWptPropertyCommand(index, 'showCoordinates')),
  toggleWaypointShowTick: onGivenOrSelected((index) =>
    toggleWptPropertyCommand(index, 'showDistanceTickMark'),
  ),
  // Works on the given index without turning to the selection. The route's setting is read now and
  // handed over as a value, so the command does not depend on later changes of that setting to get
  // its flag.
  toggleWaypointShowCapWithId: ({ commandHistory, roadbook }, index) =>
    commandHistory.executeCommand(
      toggleWptPropertyWithFlag(index, 'showHeading', roadbook.settings.showHeadings),
    ),
  // Follows the same pattern with the route's setting for coordinates.
  toggleWaypointShowGpsWithId: ({ commandHistory, roadbook }, index) =>
    commandHistory.executeCommand(
      toggleWptPropertyWithFlag(index, 'showCoordinates', roadbook.settings.showCoordinates),
    ),
  setWaypointShowNumber: onSelected(setWaypointShowNumberCommand),
  rotateWaypointTick: undoable(rotateWaypointTickCommand),
  toggleGravel: undoable(toggleGravelCommand),
  shiftSignalStrength: undoable(({ waypointid }) => shiftSignalStrengthCommand(waypointid)),
  resetTulip: onSelected(resetTulipCommand),
}
