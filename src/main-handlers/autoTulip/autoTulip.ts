/*
 * Answers the pages' requests for the roads around a waypoint. A detection takes its pictures from
 * `WaypointCrops`, hands them to `detectRoads` and logs the summary; review requests draw on the
 * same crops. The street picture is required, and its failure reaches the page, while a failed
 * aerial picture is logged and marks the result as partial.
 */
import { basename, join } from 'node:path'
import type { Runtime } from '@/runtime/runtime'
import type { CropRequest, NoGoDetectRequest, NoGoDetectResult } from '@/utils/autoTulip/messages'
import { roadSources } from '@/utils/autoTulip/roadSources'
import type { DecodedImage } from '@/utils/autoTulip/tracing/roadPixels'
import { reasonOf } from '@/utils/data/reasonOf'
import { answerRequest } from '../bridge/requests'
import { onPageMessage } from '../windows/pageMessages'
import { DebugLog } from './debugLog'
import { detectRoads } from './detectRoads'
import { hasSatelliteStyle, WaypointCrops } from './waypointCrops'

/** Reads the roads around waypoints from the map's pictures, for the tulips that the pages draft. */
export function registerAutoTulip({ app, ipcMain }: Runtime): void {
  const crops = new WaypointCrops(join(app.getPath('userData'), 'auto-tulip-crops'))
  const log = new DebugLog(join(app.getPath('temp'), 'autotulip-debug.log'))

  /** It tells the surface of the roads; they are found without it too. */
  async function aerialPicture(waypoint: CropRequest): Promise<DecodedImage | undefined> {
    try {
      return (await crops.getLayerCrop(waypoint, 'satellite')).image
    } catch (error) {
      // Nothing waits for the log, and `append` catches its own failures, so no rejection is left
      // over.
      void log.append([`waypoint=${waypoint.t_uuid} satellite=none: ${reasonOf(error)}`])
      return undefined
    }
  }

  async function detect({ waypoint, params, ...bearings }: NoGoDetectRequest): Promise<NoGoDetectResult> {
    if (!roadSources.pictures()) return { curves: [], trackOut: null }
    // Read once, before the pictures are awaited: if the settings change meanwhile, the request
    // and `isPartial` still go by the same value.
    const hasSatellite = hasSatelliteStyle()
    // `aerialPicture` turns a failed crop into `undefined`, so a missing aerial picture does not
    // bring down the street picture beside it.
    const [streets, satellite] = await Promise.all([
      crops.getLayerCrop(waypoint, 'streets'),
      hasSatellite ? aerialPicture(waypoint) : undefined,
    ])
    const { result, summary } = await detectRoads(streets.image, satellite, bearings, params)
    if (summary) void log.append([`crop=${basename(streets.filePath)} ${summary}`])
    return { ...result, isPartial: hasSatellite && !satellite }
  }

  onPageMessage(ipcMain, 'auto-tulip-log', (_, lines) => void log.append(lines))
  answerRequest(ipcMain, 'auto-tulip:detect-nogo', detect)
  answerRequest(ipcMain, 'auto-tulip-review:request-crops', (waypoint) => crops.getWaypointCrops(waypoint))
}
