import { platform } from '@/api/platformAPI'
import type { ProgramStore } from '@/stores'

/** Shows the page in the light or dark colours that the system asks for. */
export function followTheme(store: ProgramStore): void {
  store.watch(
    ({ view }) => view.shouldUseDarkColors,
    (dark) => (document.documentElement.dataset.theme = dark ? 'dark' : 'light'),
  )
  platform.theme
    .shouldUseDarkColors()
    .then((dark) => {
      store.commit('setShouldUseDarkColors', dark)
      document.documentElement.dataset.theme = dark ? 'dark' : 'light'
    })
    .catch((error: unknown) => console.error('[theme] initial shouldUseDarkColors failed', error))
  platform.theme.onThemeChanged((change) =>
    store.commit('setShouldUseDarkColors', change.shouldUseDarkColors),
  )
}
