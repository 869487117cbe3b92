import { join } from 'node:path'
import { phrase } from '@/configs/i18n'
import type { Runtime } from '@/runtime/runtime'
import { sendToEveryPage } from '../windows/currentWindow'
import { SerialGPSService } from './serialReceiver'
import { loadSerialPorts } from './serialPorts'
import { Trail } from './trail'

const reasonOf = (error: unknown): string => (error instanceof Error ? error.message : String(error))

/** The one receiver that all windows share. It is there once somebody asks for one. */
export function registerGps(runtime: Runtime, loadPorts = loadSerialPorts): void {
  const { app, ipcMain } = runtime
  const trail = new Trail(join(app.getPath('userData'), 'gps-trail.jsonl'))
  app.on('will-quit', () => trail.forget())
  let service: SerialGPSService | undefined
  function getGps(): SerialGPSService {
    if (service) return service
    service = new SerialGPSService(loadPorts)
    service.on('fix', (fix) => trail.add(fix))
    service.on('fix', (fix) => sendToEveryPage(runtime, 'gps:evt:fix', fix))
    service.on('state', (state, detail) => sendToEveryPage(runtime, 'gps:evt:state', state, detail))
    service.on('sentence', (line) => sendToEveryPage(runtime, 'gps:evt:sentence', line))
    return service
  }

  ipcMain.handle('gps:listPorts', async () => {
    try {
      return await getGps().listPorts()
    } catch (error) {
      throw new Error(`${phrase('GPS listing failed')}: ${reasonOf(error)}`)
    }
  })
  ipcMain.handle('gps:connect', async (_, path) => {
    try {
      await getGps().connect(String(path))
      return { ok: true }
    } catch (error) {
      return { ok: false, error: reasonOf(error) }
    }
  })
  ipcMain.handle('gps:disconnect', async () => {
    await service?.disconnect()
    return { ok: true }
  })
  ipcMain.handle('gps:drivenSince', (_, time) => ({
    fixes: trail.since(Number(time)),
    goesOn: service !== undefined,
  }))
  ipcMain.handle('gps:diagnostics', () => getGps().diagnostics())
}
