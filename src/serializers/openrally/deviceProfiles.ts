/** The rally devices and programs that want a GPX file of their own kind. */
export type GpxDevice =
  | 'Plain GPX'
  | 'Garmin'
  | 'Rally Blitz'
  | 'Rally Comp'
  | 'Digi Comp'
  | 'TowerOne'
  | 'F2RY1000'
  | 'Enduro Comp'
  | 'Atalaya'
  | 'Stella'
  | 'TerraPirata'
  | 'IRIS'
  | 'StellaAnube'
  | 'RBP'
  | 'RallySafe'
  | 'RacingTrax'
  | 'Sporttrax'
  | 'TeamTrack'
  | 'VDS Racing'
  | 'YB Tracking'

export interface DeviceProfile {
  /** The rally extensions of the document and of its waypoints. */
  openRally: boolean
  waypoints: 'shown' | 'controls' | 'controlMarkers'
  name: 'route' | 'number' | 'composed' | 'quotedNote'
  ele: boolean
  track: boolean
  /** Size of the tulip and of the notes in the file, 1 being the drawing surface's own. */
  pictures?: { tulip: number; notes: number }
  /** Whether a waypoint may ask for its coordinates to be shown. */
  coordinates: boolean
  /** Stage text, fuel range and elevation profile in the head of the document. */
  stageInfo?: boolean
  /** Marks controls that a crew could reach out of turn. */
  outOfSequence?: boolean
}

const NORMAL = { tulip: 1, notes: 0.5 }
const DOWNSCALED = { tulip: 0.5, notes: 1 }

const FULL: DeviceProfile = {
  openRally: true,
  waypoints: 'shown',
  name: 'route',
  ele: true,
  track: true,
  pictures: NORMAL,
  coordinates: true,
}
const GPS: DeviceProfile = { ...FULL, openRally: false, pictures: undefined, coordinates: false }
const CONTROLS: DeviceProfile = {
  openRally: true,
  waypoints: 'controls',
  name: 'number',
  ele: false,
  track: false,
  coordinates: false,
}
const READER: DeviceProfile = { ...FULL, name: 'number', ele: false, track: false }
const READER_WITH_TRACK: DeviceProfile = { ...READER, track: true }
const TRACKER: DeviceProfile = { ...FULL, pictures: undefined }

const PROFILES: Record<GpxDevice, DeviceProfile> = {
  'Plain GPX': { ...GPS, name: 'composed' },
  Garmin: GPS,
  'Rally Blitz': CONTROLS,
  'Rally Comp': CONTROLS,
  'Digi Comp': READER,
  TowerOne: READER,
  F2RY1000: READER,
  'Enduro Comp': { ...CONTROLS, waypoints: 'shown', name: 'quotedNote' },
  Atalaya: READER_WITH_TRACK,
  Stella: READER_WITH_TRACK,
  TerraPirata: { ...READER_WITH_TRACK, stageInfo: true },
  IRIS: { ...READER_WITH_TRACK, pictures: DOWNSCALED, outOfSequence: true },
  StellaAnube: { ...CONTROLS, openRally: false, waypoints: 'controlMarkers', track: true },
  RBP: { ...FULL, pictures: DOWNSCALED },
  RallySafe: TRACKER,
  RacingTrax: TRACKER,
  Sporttrax: TRACKER,
  TeamTrack: TRACKER,
  'VDS Racing': TRACKER,
  'YB Tracking': TRACKER,
}

/** What a device's file holds; without a device everything that the format knows. */
export function profileOf(device?: GpxDevice): DeviceProfile {
  return device ? PROFILES[device] : FULL
}
