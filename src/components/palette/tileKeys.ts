import { computed, nextTick, ref, watch, type ShallowRef } from 'vue'
import { readingKey } from '@/configs/readingDirection'
import type { IconRecord } from '@/model/icons/iconRecord'

/** Makes a grid of icons one stop of the Tab key, with all of them under the arrow keys. */
export function useTileKeys(
  grid: Readonly<ShallowRef<HTMLElement | null>>,
  icons: () => readonly IconRecord[],
  shown: () => readonly IconRecord[],
  columns: () => number,
) {
  const visited = ref<string>()
  const stop = computed(() => (shown().find(({ id }) => id === visited.value) ?? shown()[0])?.id)

  // The place of an icon that is deleted goes to the next one, and the keys with it.
  watch(icons, async (now, before) => {
    if (now.some(({ id }) => id === visited.value)) return
    const at = before.findIndex(({ id }) => id === visited.value)
    const hadFocus = grid.value?.contains(document.activeElement)
    visited.value = now[Math.min(at, now.length - 1)]?.id
    await nextTick()
    if (hadFocus) grid.value?.querySelector<HTMLElement>('[tabindex="0"]')?.focus()
  })

  return {
    stop,
    visit: (id: string) => (visited.value = id),
    move(event: KeyboardEvent): void {
      const steps = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns(), ArrowDown: columns() }
      const step = steps[readingKey(event) as keyof typeof steps]
      if (!step) return
      event.preventDefault()
      const tiles = [...grid.value!.querySelectorAll<HTMLElement>('.tile')]
      tiles[tiles.indexOf(document.activeElement as HTMLElement) + step]?.focus()
    },
  }
}
