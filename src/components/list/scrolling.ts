/** Id of the element in which header and rows scroll. */
export const ROADBOOK_SCROLL_CONTAINER_ID = 'roadbook-info'

/**
 * Keeps the list where it is through a click: the element that takes the focus would scroll itself
 * into view. A scroll that the program asked for meanwhile stands.
 */
export function preserveRoadbookScroll(wasScrollRequested: () => boolean): void {
  const container = document.getElementById(ROADBOOK_SCROLL_CONTAINER_ID)
  if (!container) return
  const { scrollTop } = container
  const restore = () => {
    if (container.scrollTop !== scrollTop && !wasScrollRequested()) container.scrollTop = scrollTop
  }
  requestAnimationFrame(() => {
    restore()
    requestAnimationFrame(restore)
  })
}

/** Brings a row to the top of the list, with this much of what stands before it. */
export function scrollRowToTop(row: HTMLElement, above = 0): void {
  const container = document.getElementById(ROADBOOK_SCROLL_CONTAINER_ID)
  if (!container) return
  const distance = row.getBoundingClientRect().top - container.getBoundingClientRect().top
  container.scrollTo({ left: 0, top: container.scrollTop + distance - above })
}
