import type { ProgramStore } from '@/stores'
import type { FiaActions, FileActions } from '@/stores/roadbook/types'
import type { ActionTree } from '@/stores/store'
import { exportErtfAs, exportGpxAs, exportKmlAs, exportKmzAs, exportPdfAs } from './exports'
import { exportFiaDatasetAs, writeFiaDataset } from './fiaDataset'
import { importFileDialog } from './importFileDialog'
import { appendTrack, prependTrack } from './insertTrack'
import { newFile, setStyle } from './newFile'
import { openFile } from './openFile'
import { removeExtraTrackPoints } from './removeExtraTrackPoints'
import { saveFile, saveFileAs, showSaveMessage } from './saving'

/** Opening, importing, saving and exporting. */
export const fileActions: ActionTree<ProgramStore, FileActions & FiaActions> = {
  setStyle,
  newFile,
  openFile,
  importFileDialog,
  appendTrack,
  prependTrack,
  removeExtraTrackPoints,
  showSaveMessage,
  saveFile,
  saveFileAs,
  exportGpxAs,
  exportKmlAs,
  exportPdfAs,
  exportKmzAs,
  exportErtfAs,
  exportFiaDatasetAs,
  writeFiaDataset,
}
