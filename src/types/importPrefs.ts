import type { Format } from '@/model/types'

/** The options of the next track import. */
export interface ImportPrefs {
  style: Format
  removeTimeStamps: boolean
  simplifyTrack: boolean
  removeWaypoints: boolean
}

/** What the import dialog offers at first. A track that is opened without it is read in the same way. */
export const FIRST_IMPORT_OPTIONS = { removeTimeStamps: false, simplifyTrack: true, removeWaypoints: false }
