import { nextTick, onBeforeUnmount, onMounted, type Ref } from 'vue'
import { cmdOrCtrl, isTextField } from '@/utils/keyTarget'

const REACHABLE = 'button, a[href], input, select, textarea, [tabindex]:not([tabindex="-1"])'

const reachable = (element: HTMLElement): HTMLElement[] =>
  [...element.querySelectorAll<HTMLElement>(REACHABLE)].filter(
    (item) => !item.matches(':disabled') && item.getClientRects().length > 0,
  )

/** Moves the focus into a view when it opens, and back to where it was when it goes. */
export function useFocusInside(element: Ref<HTMLElement | null>): void {
  /** What had the focus, and all that held it: the answer may have deleted the row that was meant. */
  const before: Element[] = []
  onMounted(async () => {
    for (let one = document.activeElement; one; one = one.parentElement) before.push(one)
    await nextTick()
    const own = element.value
    if (!own || own.contains(document.activeElement)) return
    ;(own.querySelector<HTMLElement>('[autofocus]') ?? own).focus({ preventScroll: true })
  })
  onBeforeUnmount(() => {
    const isInside = () => element.value?.contains(document.activeElement)
    for (const one of before) if (isInside() && one instanceof HTMLElement) one.focus({ preventScroll: true })
    // It still fades, and would keep the keys meanwhile.
    if (isInside() && document.activeElement instanceof HTMLElement) document.activeElement.blur()
  })
}

/** Keeps in a dialog the keys that lead out of it or select what lies behind: bind it to `keydown`. */
export function keepKeysInside(event: KeyboardEvent): void {
  if (event.defaultPrevented) return
  if (event.key === 'Tab') keepTabInside(event)
  else if (cmdOrCtrl(event) && event.key.toLowerCase() === 'a' && !isTextField(event.target))
    event.preventDefault()
}

function keepTabInside(event: KeyboardEvent): void {
  const items = reachable(event.currentTarget as HTMLElement)
  const edge = event.shiftKey ? items[0] : items.at(-1)
  if (document.activeElement !== edge && items.includes(document.activeElement as HTMLElement)) return
  event.preventDefault()
  ;(event.shiftKey ? items.at(-1) : items[0])?.focus()
}
