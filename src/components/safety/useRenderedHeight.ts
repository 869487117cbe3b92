import { onBeforeUnmount, onMounted, type ShallowRef } from 'vue'

/**
 * Tells the height of a bar above the map, now and whenever it changes, so that others keep clear of it.
 * `tell` gets the element that holds the bar.
 */
export function useRenderedHeight(
  bar: Readonly<ShallowRef<HTMLElement | null>>,
  tell: (holder: HTMLElement, height: number) => void,
  forget: (holder: HTMLElement) => void,
): void {
  let holder: HTMLElement | null = null
  const measure = () => {
    if (holder && bar.value) tell(holder, bar.value.offsetHeight)
  }
  const observer = new ResizeObserver(measure)
  onMounted(() => {
    holder = bar.value!.parentElement
    // At once, since it may take the place of one that has just gone: nothing moves between the two.
    measure()
    observer.observe(bar.value!)
    observer.observe(holder!)
  })
  onBeforeUnmount(() => {
    observer.disconnect()
    if (holder) forget(holder)
  })
}
