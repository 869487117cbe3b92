import type { Format } from '@/model/types'

/** The options of the next track import. */
export interface ImportPrefs {
  style: Format
  removeTimeStamps: boolean
  simplifyTrack: boolean
  removeWaypoints: boolean
}
