import { nextTick, ref, watch } from 'vue'

/**
 * What a field shows instead of its value while it is typed in, however its value words it. What has been stored of it
 * goes as soon as the value becomes another one.
 */
export function useTypedText(value: () => unknown) {
  const typed = ref<string>()
  let isStored = false
  let isStoring = false
  watch(value, () => {
    if (isStored && !isStoring) typed.value = undefined
  })
  return {
    typed,
    type(text: string | undefined): void {
      typed.value = text
      isStored = false
    },
    async store(take: (text: string) => void): Promise<void> {
      if (typed.value === undefined || isStored) return
      isStored = isStoring = true
      take(typed.value)
      await nextTick()
      isStoring = false
    },
  }
}
