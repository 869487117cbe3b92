import { onMounted, type Ref } from 'vue'
import { readingKey } from '@/configs/readingDirection'

const STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 }

/** Makes a toolbar one stop of the Tab key, with its tools under the arrow keys. */
export function useToolbarKeys(toolbar: Ref<HTMLElement | null>) {
  const tools = () => [...(toolbar.value?.querySelectorAll<HTMLButtonElement>('button:not(:disabled)') ?? [])]
  function makeStop(stop: EventTarget | null | undefined): void {
    for (const tool of tools()) tool.tabIndex = tool === stop ? 0 : -1
  }
  onMounted(() => makeStop(tools()[0]))
  let focusedBefore: Element | null = null

  return {
    focusin: ({ target }: FocusEvent) => makeStop(target),
    keydown(event: KeyboardEvent): void {
      const step = STEPS[readingKey(event)]
      if (!step) return
      event.preventDefault()
      const all = tools()
      const at = all.findIndex((tool) => tool === document.activeElement)
      all[(at + step + all.length) % all.length]?.focus()
    },
    /** A click leaves the keys with the drawing. What can be dragged has to take its press, and gives them back. */
    mousedown(event: MouseEvent): void {
      event.stopPropagation()
      focusedBefore = document.activeElement
      if (!(event.target as Element).closest('[draggable="true"]')) event.preventDefault()
    },
    click({ detail }: MouseEvent): void {
      const byPointer = detail > 0
      // A tool that leads to another row has handed the keys on to it already.
      const hasKeys = toolbar.value?.contains(document.activeElement)
      if (byPointer && hasKeys && focusedBefore instanceof HTMLElement)
        focusedBefore.focus({ preventScroll: true, focusVisible: false })
    },
  }
}
