import { toast } from '@/components/shell/toasts'
import { t } from '@/configs/i18nPage'

/** Says that the user's icons are still as they were. */
export function tellFailure(error: unknown): void {
  console.error('The icons could not be changed', error)
  toast.error(t('Could Not Change the Icon Library'))
}
