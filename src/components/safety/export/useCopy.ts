/*
 * Gives a component a copy function and a flag for its short "copied" sign.
 */
import { onScopeDispose, ref, type Ref } from 'vue'
import { platform } from '@/api/platformAPI'

const COPIED_MS = 1500

/** Copies texts; `isCopied` is on for a moment after each. */
export function useCopy(): { isCopied: Ref<boolean>; copy: (text: string) => Promise<void> } {
  const isCopied = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  async function copy(text: string): Promise<void> {
    try {
      await platform.clipboard.writeText(text)
    } catch {
      // A refused copy leaves the flag as it was.
      return
    }
    isCopied.value = true
    // Restarts the time: a second copy after 1000 ms keeps the flag on until 2500 ms.
    clearTimeout(timer)
    timer = setTimeout(() => (isCopied.value = false), COPIED_MS)
  }
  return { isCopied, copy }
}
