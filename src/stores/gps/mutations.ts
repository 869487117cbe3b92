/*
 * Keeps the GPS part of the store: ports, connection, latest fix and recording figures. Most
 * entries replace one field, but a new port list can also choose a port, and a connection in error
 * also fills `error`. The sequence counters only rise, so that even a repeated request changes the
 * state.
 */
import type { MutationTree } from '../store'
import { gpsConnected, type GpsModuleState, type GpsMutations } from './types'

export const gpsMutations: MutationTree<GpsModuleState, GpsMutations> = {
  gpsSetPorts(state, ports) {
    state.ports = ports
    const isListed = ports.some(({ path }) => path === state.selectedPath)
    // A path that is listed, connected or set aside for the simulator stays; otherwise the first
    // usb port wins, then the first port, and an empty list clears the selection.
    if (state.useSimulator || gpsConnected(state) || isListed) return
    state.selectedPath = (ports.find(({ transport }) => transport === 'usb') ?? ports[0])?.path ?? ''
  },
  gpsSetSelectedPath: (state, path) => void (state.selectedPath = path),
  gpsSetConnection(state, connection) {
    state.connectionState = connection.state
    state.statusDetail = connection.detail
    // Other states leave an earlier error standing.
    if (connection.state === 'error') state.error = connection.detail
  },
  gpsSetFix: (state, fix) => void (state.fix = fix),
  gpsSetSentence: (state, line) => void (state.lastSentence = line),
  gpsSetError: (state, text) => void (state.error = text),
  gpsSetSimulator(state, on) {
    state.useSimulator = on
    state.selectedPath = ''
  },
  gpsSetRecordingStats: (state, stats) => void (state.recording = stats),
  gpsBumpMarkSeq: (state) => void state.markSeq++,
  gpsBumpRecenterSeq: (state) => void state.recenterSeq++,
  gpsBumpAddWaypointSeq: (state) => void state.addWaypointSeq++,
}
