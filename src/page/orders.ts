import { platform } from '@/api/platformAPI'
import { onToast } from '@/toasts'
import { reasonOf } from '@/utils/data/reasonOf'
import { obey, onCoreMessage } from './coreMessages'

/** Carries out a message whose end the core waits for. */
export function followOrders(): void {
  onCoreMessage('order', async (id, channel, ...args) => {
    // Most work tells its user what went wrong and then ends quietly.
    let failure = ''
    const warnings: string[] = []
    const stop = onToast((kind, text) => {
      if (kind === 'error') failure ||= text
      else if (kind === 'warning') warnings.push(text)
    })
    try {
      await obey(channel as 'dispatch', ...(args as [string]))
    } catch (error) {
      failure ||= reasonOf(error)
    } finally {
      stop()
    }
    platform.ipc.send('order-ended', id, failure, warnings)
  })
}
