import { t } from '@/configs/i18nPage'
import { isTrack } from '@/model/fileKinds'
import type { Route, RouteSettings, Waypoint } from '@/model/types'
import { withTrack } from '@/serializers/readPlainFile'
import type { ProgramStore } from '@/stores'
import { elevateImport } from '@/stores/roadbook/backgroundElevation'
import { takeIn } from '@/stores/roadbook/takeIn'
import { toast } from '@/toasts'
import { hasSameCoords } from '@/utils/route/hasSameCoords'
import { recalculateTrackTypes } from '@/utils/route/recalculation/trackTypes'
import { askForFile, readableFiles } from './dialogs'
import { keepRoads, roadsOf } from './keepRoads'
import { tellWhatIsMissing, whileReading } from './reading'
import { readRoadbook } from './readRoadbook'

type Insertion = 'appendWaypoints' | 'prependWaypoints'

/** Inserts waypoints of another roadbook, and answers those that have come in. */
function join(store: ProgramStore, mutation: Insertion, waypoints: Waypoint[]): Waypoint[] {
  const { roadbook } = store.state.roadbook
  const before = roadbook.waypoints.length
  store.commit(mutation, waypoints)
  const inserted = roadbook.waypoints.length - before
  const start = mutation === 'appendWaypoints' ? before : 0
  return roadbook.waypoints.slice(start, start + inserted)
}

/** The same where the rows on both sides of the joint keep the roads that they had. */
function joinKeepingRoads(
  store: ProgramStore,
  mutation: Insertion,
  waypoints: Waypoint[],
  from: RouteSettings,
): void {
  const { roadbook } = store.state.roadbook
  const [ownFirst] = roadbook.waypoints
  const ownRoads = ownFirst && roadsOf(ownFirst, roadbook.settings.defaultTrackType)
  const [first] = join(store, mutation, waypoints)
  // The end of the open route may have stood for the first ones.
  const source = first && waypoints.find((waypoint) => hasSameCoords(waypoint, first))
  if (!source) return
  keepRoads(store, first.t_uuid, roadsOf(source, from.defaultTrackType))
  if (ownRoads) keepRoads(store, ownFirst.t_uuid, ownRoads)
}

/** Puts the points of another file before or behind the open route. */
async function insert(store: ProgramStore, mutation: Insertion, file?: string): Promise<void> {
  const path = file ?? (await askForFile(store, readableFiles()))
  if (!path) return
  await whileReading(store, path, async () => {
    const read = withTrack(await readRoadbook(path, store.state.roadbook.importPrefs))
    const { route, source } = read
    recalculateTrackTypes(route)
    const waypoints = await takeIn(store, { ...route, units: route.settings.units })
    // The roads of a track alone are like the ones before it.
    if (isTrack(path)) elevateImport(store, join(store, mutation, waypoints))
    else
      store.state.roadbook.commandHistory.stepOf(() =>
        joinKeepingRoads(store, mutation, waypoints, route.settings),
      )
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
