import { t } from '@/configs/i18nPage'
import { ask } from '@/stores/questions'
import { toast } from '@/toasts'
import { clearCache } from '@/services/directions/directionsService'

/** Forgets the ways along roads that were found before; roads may have changed since. */
export async function clearDirectionsCache(): Promise<void> {
  const { confirmed } = await ask({
    title: t('Are you sure?'),
    text: [t('Clear cached route data? Follow Roads will re-fetch snapping from Mapbox as needed.')],
    confirm: t('Continue'),
    cancel: t('Cancel'),
  })
  if (!confirmed) return
  try {
    await clearCache()
    toast.success(t('Route Cache Cleared.'))
  } catch (error) {
    console.error(error)
    toast.error(t('Could Not Clear the Route Cache.'))
  }
}
