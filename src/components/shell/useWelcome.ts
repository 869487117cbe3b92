import { computed, ref, watchEffect, type ComputedRef } from 'vue'
import type { ViewState } from '@/stores/view/types'

/** What may open by itself at a start, in the order in which it is shown. */
type Welcome = 'language' | 'login' | 'releaseNotes' | 'shortcuts'

/**
 * A first start asks and tells several things. They come one after the other; the last that the user
 * asked for is not kept waiting behind them for the rest of the run.
 */
export function useWelcome(view: ViewState): ComputedRef<Welcome | undefined> {
  const wanted = computed<Welcome[]>(() => [
    ...(view.showLanguagePane ? ['language' as const] : []),
    ...(view.showLogin ? ['login' as const] : []),
    ...(view.showReleaseNotes ? ['releaseNotes' as const] : []),
    ...(view.showShortcuts ? ['shortcuts' as const] : []),
  ])
  const current = ref<Welcome>()
  // One that is open stays open whatever else is wanted meanwhile.
  watchEffect(() => {
    if (!current.value || !wanted.value.includes(current.value)) current.value = wanted.value[0]
  })
  return computed(() => current.value)
}
