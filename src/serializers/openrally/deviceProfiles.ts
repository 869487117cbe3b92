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

/** The rally computers, trackers and programs that want a GPX file of their own kind, with their full names. */
const DEVICES = {
  'Plain GPX': { label: 'Plain GPX', profile: { ...GPS, name: 'composed' } },
  Garmin: { label: 'Garmin GPS', profile: GPS },
  'Rally Blitz': { label: 'Rally Blitz', profile: CONTROLS },
  'Rally Comp': { label: 'Rally Comp', profile: CONTROLS },
  'Digi Comp': { label: 'Digi Comp', profile: READER },
  TowerOne: { label: 'TowerOne', profile: READER },
  F2RY1000: { label: 'F2R Y1000', profile: READER },
  'Enduro Comp': { label: 'Enduro Comp', profile: { ...CONTROLS, waypoints: 'shown', name: 'quotedNote' } },
  Atalaya: { label: 'Atalaya Experiences', profile: READER_WITH_TRACK },
  Stella: { label: 'Stella', profile: READER_WITH_TRACK },
  TerraPirata: { label: 'TerraPirata', profile: { ...READER_WITH_TRACK, stageInfo: true } },
  IRIS: { label: 'IRIS', profile: { ...READER_WITH_TRACK, pictures: DOWNSCALED, outOfSequence: true } },
  StellaAnube: {
    label: 'Stella Anube',
    profile: { ...CONTROLS, openRally: false, waypoints: 'controlMarkers', track: true },
  },
  RBP: { label: 'Roadbook Project', profile: { ...FULL, pictures: DOWNSCALED } },
  RallySafe: { label: 'RallySafe', profile: TRACKER },
  RacingTrax: { label: 'RacingTrax', profile: TRACKER },
  Sporttrax: { label: 'Sporttrax', profile: TRACKER },
  TeamTrack: { label: 'TeamTrack', profile: TRACKER },
  'VDS Racing': { label: 'VDS Racing', profile: TRACKER },
  'YB Tracking': { label: 'YB Tracking', profile: TRACKER },
} satisfies Record<string, { label: string; profile: DeviceProfile }>

export type GpxDevice = keyof typeof DEVICES

export const isGpxDevice = (name: string): name is GpxDevice => Object.hasOwn(DEVICES, name)

export const deviceLabel = (device: GpxDevice): string => DEVICES[device].label

/** What a device's file holds; without a device everything that the format knows. */
export function profileOf(device?: GpxDevice): DeviceProfile {
  return device ? DEVICES[device].profile : FULL
}
