import { watch } from 'vue'
import { t } from '@/configs/i18nPage'
import { settings } from '@/configs/settings'
import { viewToast } from '@/toasts'
import type { MapContext } from '../context'

/** When Street View stays or becomes closed, and when the map leads it. */
export function streetView({ map, store, fields }: MapContext): void {
  const { view, roadbook } = store.state
  const isAvailable = Boolean(settings.VL_STREET_VIEW_SERVER && settings.VL_STREET_VIEW_KEY)

  // With the buttons and fields above the map.
  const wrapper = map.getContainer().parentElement!
  wrapper.addEventListener('pointerenter', () => (fields.currentActiveView = 'map'))

  watch(
    () => view.googleStreetView,
    (isOpen) => {
      if (!isOpen || isAvailable) return
      store.commit('toggleGoogleStreetView', false)
      viewToast.info(t('Street View is off: this installation has no key for it.'))
    },
    { immediate: true },
  )
  watch(
    () => (void roadbook.revisions.route, roadbook.roadbook.current_style),
    (format) => {
      if (format !== 'road_rally' && view.googleStreetView) store.commit('toggleGoogleStreetView', false)
    },
  )

  // The panorama takes the request back when its picture is taken. One that nobody serves would swallow the next.
  if (view.streetViewToTextBox) store.commit('toggleSreetViewToTextBox')
  watch(
    () => view.streetViewToTextBox,
    (isAsked) => {
      if (!isAsked || view.googleStreetView) return
      store.commit('toggleSreetViewToTextBox')
      viewToast.info(t('Open Street View first: its picture goes into the notes.'))
    },
  )
}
