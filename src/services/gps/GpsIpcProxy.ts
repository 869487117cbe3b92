/*
 * Passes fixes, states and sentences from the core on to listeners in this window, and sends their
 * wishes to connect or disconnect back. The last fix is kept for those who ask between two events.
 */
import { platform } from '@/api/platformAPI'
import { phrase } from '@/configs/i18n'
import type { GpsFix } from '@/utils/gps/fix'
import { GpsListeners, type GpsService } from '@/utils/gps/service'

/** The receiver that the core holds for all windows. */
export class GpsIpcProxy extends GpsListeners implements GpsService {
  private last: GpsFix | null = null

  constructor() {
    super('[gps proxy]')
    platform.ipc.on('gps:evt:fix', (fix) => {
      // Stored before the event goes out, so a listener that calls `lastFix` gets this fix.
      this.last = fix
      this.emit('fix', fix)
    })
    platform.ipc.on('gps:evt:state', (state, detail) => {
      // A position from before a break says nothing of the present one.
      if (this.last && state !== 'connected') this.last = { ...this.last, valid: false }
      this.emit('state', state, detail)
    })
    platform.ipc.on('gps:evt:sentence', (line) => this.emit('sentence', line))
  }

  async connect(path: string): Promise<void> {
    const answer = await platform.ipc.invoke('gps:connect', path)
    // The core reports failure as a value; callers here get an exception.
    if (!answer.ok) throw new Error(answer.error || phrase('Could not connect to the GPS receiver.'))
  }

  async disconnect(): Promise<void> {
    await platform.ipc.invoke('gps:disconnect')
  }

  lastFix(): GpsFix | null {
    return this.last
  }
}
