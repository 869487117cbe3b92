import { t } from '@/configs/i18nPage'
import { isTrack } from '@/model/fileKinds'
import type { Route } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { elevateImport } from '@/stores/roadbook/backgroundElevation'
import { takeIn } from '@/stores/roadbook/takeIn'
import { toast } from '@/toasts'
import { askForFile, readableFiles } from './dialogs'
import { tellWhatIsMissing, whileReading } from './reading'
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
    const read = await readRoadbook(path, store.state.roadbook.importPrefs)
    const { route, source } = read
    const waypoints = await takeIn(store, route)
    const { roadbook } = store.state.roadbook
    const before = roadbook.waypoints.length
    store.commit(mutation, waypoints)
    const inserted = roadbook.waypoints.length - before
    const start = mutation === 'appendWaypoints' ? before : 0
    if (isTrack(path)) elevateImport(store, roadbook.waypoints.slice(start, start + inserted))
    tellWhatIsMissing(store, read)
    if (source) reportSimplification(source, route)
  })
}

/** Tells when the import has dropped points of a GPX file's track. */
function reportSimplification(source: string, { waypoints }: Route): void {
  const before = source.match(/<trkpt[\s>]/g)?.length ?? 0
  const after = waypoints.length
  if (after === 0 || after >= before) return
  const figures = `${before.toLocaleString()} → ${after.toLocaleString()}`
  toast.info(`${t('Track Simplified on Import')}: ${figures} ${t('Track Points')}`)
}

export const appendTrack = (store: ProgramStore, path?: string) => insert(store, 'appendWaypoints', path)
export const prependTrack = (store: ProgramStore, path?: string) => insert(store, 'prependWaypoints', path)
