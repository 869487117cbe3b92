import { computed, onBeforeUnmount, ref, watch, type ComputedRef } from 'vue'
import type { ProgramStore } from '@/stores'

/** What may open by itself at a start, in the order in which it is shown. */
const GREETINGS = ['showLanguagePane', 'showLogin', 'showReleaseNotes', 'showShortcuts'] as const
type Greeting = (typeof GREETINGS)[number]

/**
 * Which of the greetings are shown. What opens by itself comes one after the other; what the user
 * asks for opens at once.
 */
export function useWelcome(store: ProgramStore): ComputedRef<Greeting[]> {
  const { view } = store.state
  const wanted = computed(() => GREETINGS.filter((name) => view[name]))
  const shown = ref<Greeting[]>([])
  onBeforeUnmount(
    store.subscribe(({ type }) => {
      const asked = GREETINGS.find((name) => name === type)
      if (asked && !shown.value.includes(asked)) shown.value.push(asked)
    }),
  )
  watch(
    wanted,
    (now) => {
      shown.value = shown.value.filter((name) => now.includes(name))
      if (!shown.value.length) shown.value = now.slice(0, 1)
    },
    { immediate: true },
  )
  return computed(() => wanted.value.filter((name) => shown.value.includes(name)))
}
