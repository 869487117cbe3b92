import type { GpsFix } from '@/utils/gps/fix'
import type { GpsPort } from '@/utils/gps/portNames'
import type { RecordingStats } from '@/utils/gps/recordingEngine'
import type { GpsState } from '@/utils/gps/service'

/** The path that stands for the simulator among the ports. */
export const SIM_PATH = 'simulator'

export interface GpsModuleState {
  connectionState: GpsState
  statusDetail: string
  fix: GpsFix | null
  lastSentence: string
  ports: GpsPort[]
  selectedPath: string
  error: string
  useSimulator: boolean
  recording: RecordingStats
  // Each rises for the map to do something: these are requests without a value.
  /** A waypoint was marked. */
  markSeq: number
  /** The map is to come back to the car. */
  recenterSeq: number
  /** The map is to put a waypoint on the route where the car is. */
  addWaypointSeq: number
}

/** All begin with "gps": what comes ten times a second is told to nobody who follows the mutations. */
export interface GpsMutations {
  gpsSetPorts(ports: GpsPort[]): void
  gpsSetSelectedPath(path: string): void
  gpsSetConnection(connection: { state: GpsState; detail: string }): void
  gpsSetFix(fix: GpsFix): void
  gpsSetSentence(line: string): void
  gpsSetError(text: string): void
  gpsSetSimulator(on: boolean): void
  gpsSetRecordingStats(stats: RecordingStats): void
  gpsBumpMarkSeq(): void
  gpsBumpRecenterSeq(): void
  gpsBumpAddWaypointSeq(): void
}

export interface GpsActions {
  gpsListPorts(): Promise<void>
  gpsDiagnostics(): Promise<string>
  /** Without a path, to the selected port. */
  gpsConnect(path?: string): Promise<void>
  gpsDisconnect(): Promise<void>
  gpsToggleSimulator(on: boolean): Promise<void>
  gpsStartRecording(): Promise<void>
  /** Adds what was driven since a page broke down at this time, and goes on if the receiver is still there. */
  gpsContinueRecording(broken: { recording: RecordingStats; savedAt: number }): Promise<void>
  gpsPauseRecording(): Promise<void>
  gpsResumeRecording(): Promise<void>
  gpsStopRecording(): Promise<void>
  gpsMarkWaypoint(): Promise<'ok' | 'no-fix' | 'rejected'>
}

export const gpsConnected = ({ connectionState }: GpsModuleState): boolean =>
  connectionState === 'connected' || connectionState === 'no-fix'

/** The receiver knows where the car is at this moment. */
export const gpsHasValidFix = (gps: GpsModuleState): boolean =>
  gpsConnected(gps) && gps.fix !== null && gps.fix.valid

export const gpsRecordingStatus = ({ recording }: GpsModuleState): RecordingStats['status'] =>
  recording.status

/** Also while the recording rests. */
export const gpsIsRecording = (gps: GpsModuleState): boolean =>
  ['recording', 'paused'].includes(gpsRecordingStatus(gps))
