import { platform } from '@/api/platformAPI'
import type { RecordingStats } from '@/utils/gps/recordingEngine'

/** The roadbook's own file, and when the copy was made; stored beside the copy. */
export interface AutosaveMeta {
  filepath: string
  savedAt: string
  /** How far a recording had come that was under way. */
  recording?: RecordingStats
}

export const sidecarOf = (copy: string): string => copy.replace(/\.json$/, '.meta.json')

/** Removes a copy and its sidecar, each whether or not the other can be. */
export async function removeCopy(copy: string, kind: 'autosave' | 'recovery'): Promise<void> {
  for (const path of [copy, sidecarOf(copy)]) {
    try {
      if (await platform.fileSystem.exists(path)) await platform.fileSystem.unlink(path)
    } catch (error) {
      console.warn(`Unable to remove ${kind} file`, path, error)
    }
  }
}
