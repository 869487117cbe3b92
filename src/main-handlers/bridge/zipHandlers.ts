/*
 * Packs entries into a KMZ and reads the KML out of one. Only extractKml opens a path, so only it
 * asks the confinement; createKmz works on the entries it is given.
 */
import { ZIP_CHANNELS } from '@/api/channels'
import type { ZipRequests } from '@/api/platformAPI'
import type { Runtime } from '@/runtime/runtime'
import { createArchive, kmzToKml } from '../files/archives'
import type { PathConfinement } from '../files/pathConfinement'
import { handleRequests } from './requests'

export function registerZipHandlers({ ipcMain }: Runtime, { assertPathAllowed }: PathConfinement): void {
  handleRequests<ZipRequests>(ipcMain, ZIP_CHANNELS, {
    createKmz: (_, entries) => createArchive(entries),
    extractKml(_, path) {
      assertPathAllowed(path)
      return kmzToKml(path)
    },
  })
}
