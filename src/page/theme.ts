import { platform } from '@/api/platformAPI'
import type { ProgramStore } from '@/stores'

/** Shows the page in the light or dark colours that the system asks for. */
export function followTheme(store: ProgramStore): void {
  const show = (dark: boolean) => (document.documentElement.dataset.theme = dark ? 'dark' : 'light')
  store.watch(({ view }) => view.shouldUseDarkColors, show)
  platform.theme
    .shouldUseDarkColors()
    .then((dark) => {
      store.commit('setShouldUseDarkColors', dark)
      show(dark)
    })
    .catch((error: unknown) => console.error('[theme] initial shouldUseDarkColors failed', error))
  platform.theme.onThemeChanged((change) =>
    store.commit('setShouldUseDarkColors', change.shouldUseDarkColors),
  )
}
