import { toast } from '@/components/shell/toasts'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { underLoader } from '@/stores/roadbook/actions/heavyWork'
import { classifyOpenFailure, openFailureText } from '@/utils/files/openFailure'
import { askForFile } from './dialogs'
import { READABLE_TYPES, readRoadbook } from './readRoadbook'

/** Puts the points of another file before or behind the open route. */
async function insert(
  store: ProgramStore,
  mutation: 'appendWaypoints' | 'prependWaypoints',
  file?: string,
): Promise<void> {
  const filters = [
    { name: 'Velmora', extensions: READABLE_TYPES },
    { name: t('All Files'), extensions: ['*'] },
  ]
  const path = file ?? (await askForFile(store, filters))
  if (!path) return
  await underLoader(store, t('Loading...'), async () => {
    try {
      const { route, trackPoints = 0 } = await readRoadbook(path, store.state.roadbook.importPrefs)
      store.commit(mutation, route.waypoints)
      tellThinning(trackPoints, route.waypoints.length)
    } catch (error) {
      console.error('Error inserting a track', error)
      toast.error(openFailureText(classifyOpenFailure(error, path), t))
      throw error
    }
  })
}

function tellThinning(before: number, after: number): void {
  if (after === 0 || after >= before) return
  const figures = `${before.toLocaleString()} → ${after.toLocaleString()}`
  toast.info(`${t('Track Simplified on Import')}: ${figures} ${t('Track Points')}`)
}

export const appendTrack = (store: ProgramStore, path?: string) => insert(store, 'appendWaypoints', path)
export const prependTrack = (store: ProgramStore, path?: string) => insert(store, 'prependWaypoints', path)
