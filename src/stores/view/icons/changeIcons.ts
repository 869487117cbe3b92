import { t } from '@/configs/i18nPage'
import { toast } from '@/toasts'

/** Carries out a change of the user's icons, or says that they are still as they were. */
export async function changeIcons<T>(change: () => Promise<T>): Promise<T | undefined> {
  try {
    return await change()
  } catch (error) {
    console.error('The icons could not be changed', error)
    toast.error(t('Could Not Change the Icon Library'))
    return undefined
  }
}
