import { toast } from '@/components/shell/toasts'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { askForFile, readableFiles } from './dialogs'
import { whileReading } from './reading'
import { readRoadbook } from './readRoadbook'

/** Puts the points of another file before or behind the open route. */
async function insert(
  store: ProgramStore,
  mutation: 'appendWaypoints' | 'prependWaypoints',
  file?: string,
): Promise<void> {
  const path = file ?? (await askForFile(store, readableFiles()))
  if (!path) return
  await whileReading(store, path, async () => {
    const { route, trackPoints = 0 } = await readRoadbook(path, store.state.roadbook.importPrefs)
    store.commit(mutation, route.waypoints)
    tellThinning(trackPoints, route.waypoints.length)
  })
}

function tellThinning(before: number, after: number): void {
  if (after === 0 || after >= before) return
  const figures = `${before.toLocaleString()} → ${after.toLocaleString()}`
  toast.info(`${t('Track Simplified on Import')}: ${figures} ${t('Track Points')}`)
}

export const appendTrack = (store: ProgramStore, path?: string) => insert(store, 'appendWaypoints', path)
export const prependTrack = (store: ProgramStore, path?: string) => insert(store, 'prependWaypoints', path)
