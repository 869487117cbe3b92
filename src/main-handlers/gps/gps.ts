/*
 * Connects the pages to one GPS receiver service. Requests for ports, connection and diagnostics
 * create the service when it is first needed, and its events then go out to every page. Each fix
 * is also added to a trail in the user data folder, from which a page can fetch what it has
 * missed.
 */
import { join } from 'node:path'
import { phrase } from '@/configs/i18n'
import type { Runtime } from '@/runtime/runtime'
import { reasonOf } from '@/utils/data/reasonOf'
import { answerRequest } from '../bridge/requests'
import { sendToEveryPage } from '../windows/currentWindow'
import { SerialGPSService } from './serialReceiver'
import { loadSerialPorts } from './serialPorts'
import { Trail } from './trail'

/** The one receiver that all windows share. It is there once somebody asks for one. */
export function registerGps(runtime: Runtime, loadPorts = loadSerialPorts): void {
  const { app, ipcMain } = runtime
  const trail = new Trail(join(app.getPath('userData'), 'gps-trail.jsonl'))
  app.on('will-quit', () => trail.forget())
  let service: SerialGPSService | undefined
  // The listeners are attached once, together with the service; a second service would send every
  // event twice.
  function getGps(): SerialGPSService {
    if (service) return service
    service = new SerialGPSService(loadPorts)
    service.on('fix', (fix) => trail.add(fix))
    service.on('fix', (fix) => sendToEveryPage(runtime, 'gps:evt:fix', fix))
    service.on('state', (state, detail) => sendToEveryPage(runtime, 'gps:evt:state', state, detail))
    service.on('sentence', (line) => sendToEveryPage(runtime, 'gps:evt:sentence', line))
    return service
  }

  answerRequest(ipcMain, 'gps:listPorts', async () => {
    try {
      return await getGps().listPorts()
    } catch (error) {
      throw new Error(`${phrase('GPS listing failed')}: ${reasonOf(error)}`)
    }
  })
  // A failed connection is an ordinary answer with its reason, while a failed listing rejects the
  // request.
  answerRequest(ipcMain, 'gps:connect', async (path) => {
    try {
      await getGps().connect(path)
      return { ok: true }
    } catch (error) {
      return { ok: false, error: reasonOf(error) }
    }
  })
  // Asks `service` itself, so disconnecting never creates one.
  answerRequest(ipcMain, 'gps:disconnect', async () => {
    await service?.disconnect()
    return { ok: true }
  })
  // `goesOn` tells that a service has been created in this run, not that a port is open.
  answerRequest(ipcMain, 'gps:drivenSince', (time) => ({
    fixes: trail.since(time),
    goesOn: service !== undefined,
  }))
  answerRequest(ipcMain, 'gps:diagnostics', () => getGps().diagnostics())
}
