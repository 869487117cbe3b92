import { settings } from '@/configs/settings'
import type { BrowserWindow } from '@/runtime/runtime'
import type { Core } from '../core'

/** Tells that an update could not be had, and tries again if the user wants to. */
export async function tellUpdateFailure(
  core: Core,
  window: BrowserWindow | null,
  detail: string,
  tryAgain: () => void,
): Promise<void> {
  const { t } = core.translator
  const site = settings.VL_WEB_SITE
  const { response } = await core.runtime.dialog.showMessageBox(window, {
    type: 'error',
    message: site
      ? `${t('Update download failed. Please try again or download from')} ${site}.`
      : t('Update download failed. Please try again.'),
    detail: t(detail),
    buttons: [t('Try Again'), t('OK')],
    defaultId: 0,
    cancelId: 1,
  })
  if (response === 0) tryAgain()
}
