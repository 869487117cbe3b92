import { onScopeDispose, watch } from 'vue'
import { isOnPage } from '@/utils/keyTarget'

export interface LayerKeys {
  escape?: () => void
  /** Enter that no button, link or text area takes for itself. */
  enter?: () => void
}

const layers: LayerKeys[] = []

let level = 999
/** The place of a frame or a question: above every one that was opened before it. */
export const nextLevel = (): number => level++

/** Whether Enter already means something where the focus is. */
function takesEnter(target: EventTarget | null): boolean {
  return (
    target instanceof Element &&
    target.closest('button, a[href], textarea, summary, [role="menuitem"]') !== null
  )
}

// Captured, so that a key closes the top layer and reaches nothing beneath it.
function onKey(event: KeyboardEvent): void {
  const top = layers.at(-1)
  // A dialog of the system lies above all layers.
  if (!top || !isOnPage(event.target) || event.isComposing) return
  const act =
    event.key === 'Escape'
      ? top.escape
      : event.key === 'Enter' && !takesEnter(event.target)
        ? top.enter
        : undefined
  if (!act) return
  event.preventDefault()
  event.stopImmediatePropagation()
  if (!event.repeat) act()
}

function raise(layer: LayerKeys): void {
  if (!layers.length) window.addEventListener('keydown', onKey, true)
  layers.push(layer)
}

function lower(layer: LayerKeys): void {
  const index = layers.indexOf(layer)
  if (index >= 0) layers.splice(index, 1)
  if (!layers.length) window.removeEventListener('keydown', onKey, true)
}

/** Gives a drag its keys until the returned function is called. */
export function holdKeys(keys: LayerKeys): () => void {
  raise(keys)
  return () => lower(keys)
}

/**
 * Gives a dialog, a menu or another view that lies over the page its keys, while it is shown and
 * nothing lies over it. Without `shown` that is for as long as the view lives.
 */
export function useLayer(keys: LayerKeys, shown: () => boolean = () => true): void {
  watch(shown, (now) => (now ? raise(keys) : lower(keys)), { immediate: true, flush: 'sync' })
  onScopeDispose(() => lower(keys))
}
