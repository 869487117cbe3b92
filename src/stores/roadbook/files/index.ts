import type { ProgramStore } from '@/stores'
import type { ActionTree } from '@/stores/store'
import type { FileActions } from '../types'
import { newFile, setStyle } from './newFile'
import { saveFile, saveFileAs, showSaveMessage } from './saving'

type Ready = 'showSaveMessage' | 'setStyle' | 'newFile' | 'saveFile' | 'saveFileAs'

/** Opening, importing, saving and exporting. */
export const fileActions: ActionTree<ProgramStore, Pick<FileActions, Ready>> = {
  showSaveMessage,
  saveFile,
  saveFileAs,
  setStyle,
  newFile,
}
