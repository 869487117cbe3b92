import { toast } from '@/components/shell/toasts'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { underLoader } from '@/stores/underLoader'
import { classifyOpenFailure, openFailureText } from '@/utils/files/openFailure'

/** Runs the work that reads a file under the loader; a failure is told, and rejects. */
export function whileReading(store: ProgramStore, path: string, work: () => Promise<void>): Promise<void> {
  return underLoader(store, t('Loading...'), async () => {
    try {
      await work()
    } catch (error) {
      console.error(`Error reading ${path}:`, error)
      toast.error(openFailureText(classifyOpenFailure(error, path), t))
      throw error
    }
  })
}
