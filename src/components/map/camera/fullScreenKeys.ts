import { nextTick, watch } from 'vue'
import type { MapContext } from '../context'

const QUIETLY: FocusOptions = { preventScroll: true, focusVisible: false }

/** Gives the map the keys of the panes that it hides in full screen, until they are back. */
export function fullScreenKeys({ map, store }: MapContext): void {
  const canvas = map.getCanvas()
  let before: HTMLElement | undefined
  watch(
    () => store.state.view.roadbookVisible,
    async (isVisible) => {
      const focused = document.activeElement
      await nextTick()
      if (isVisible) {
        if (document.activeElement === canvas) before?.focus(QUIETLY)
        before = undefined
      } else if (focused instanceof HTMLElement && (focused === document.body || !focused.offsetParent)) {
        before = focused
        canvas.focus(QUIETLY)
      }
    },
  )
}
