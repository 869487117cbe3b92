import { basename, join } from 'node:path'
import type { Runtime } from '@/runtime/runtime'
import type { NoGoDetectRequest, NoGoDetectResult } from '@/utils/autoTulip/noGoDetection'
import { answerRequest } from '../bridge/requests'
import { DebugLog } from './debugLog'
import { detectRoads } from './detectRoads'
import { hasCropService, hasSatelliteStyle, WaypointCrops } from './waypointCrops'

/** Reads the roads around waypoints from the map's pictures, for the tulips that the pages draft. */
export function registerAutoTulip({ app, ipcMain }: Runtime): void {
  const crops = new WaypointCrops(join(app.getPath('userData'), 'auto-tulip-crops'))
  const log = new DebugLog(join(app.getPath('temp'), 'autotulip-debug.log'))

  async function detect({ waypoint, params, ...bearings }: NoGoDetectRequest): Promise<NoGoDetectResult> {
    if (!hasCropService()) return { curves: [], trackOut: null }
    const [streets, satellite] = await Promise.all([
      crops.getLayerCrop(waypoint, 'streets'),
      hasSatelliteStyle() ? crops.getLayerCrop(waypoint, 'satellite') : undefined,
    ])
    const { result, summary } = await detectRoads(streets.image, satellite?.image, bearings, params)
    if (summary) void log.append([`crop=${basename(streets.filePath)} ${summary}`])
    return result
  }

  answerRequest(ipcMain, 'auto-tulip:detect-nogo', detect)
  answerRequest(ipcMain, 'auto-tulip-review:request-crops', (waypoint) => crops.getWaypointCrops(waypoint))
}
