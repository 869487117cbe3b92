import { onBeforeUnmount, onMounted, shallowRef, type ShallowRef } from 'vue'

/** Rows drawn above and below those in sight, so that scrolling finds them there. */
const AROUND = 3

/**
 * Which rows of a grid of equal tiles are in sight, with the number of tiles in a row. The page needs
 * milliseconds for every picture in vectors: hundreds of them at each key of a search would hold it up.
 */
export function useSeenRows(grid: Readonly<ShallowRef<HTMLElement | null>>, pitch: () => number) {
  const seen = shallowRef({ columns: 1, from: 0, to: 0 })
  let scroller: HTMLElement | null = null

  function look(): void {
    // A hidden grid comes back as it was.
    if (!grid.value?.offsetHeight || !scroller) return
    const above = scroller.getBoundingClientRect().top - grid.value.getBoundingClientRect().top
    const columns = Math.max(1, Math.floor(grid.value.clientWidth / pitch()))
    const from = Math.max(0, Math.floor(above / pitch()) - AROUND)
    const to = Math.max(0, Math.ceil((above + scroller.clientHeight) / pitch()) + AROUND)
    const { value: last } = seen
    if (columns !== last.columns || from !== last.from || to !== last.to) seen.value = { columns, from, to }
  }

  // A frame later, as the rows' new number changes the sizes that are being told.
  const sizes = new ResizeObserver(() => requestAnimationFrame(look))
  onMounted(() => {
    scroller = grid.value!.closest<HTMLElement>('.scroller')
    scroller?.addEventListener('scroll', look, { passive: true })
    // What stands in the scroller grows when a grid above this one does, which moves this one.
    for (const part of [scroller, scroller?.firstElementChild, grid.value]) if (part) sizes.observe(part)
    look()
  })
  onBeforeUnmount(() => {
    scroller?.removeEventListener('scroll', look)
    sizes.disconnect()
  })
  return seen
}
