/** Id of the element in which header and rows scroll. */
export const ROADBOOK_SCROLL_CONTAINER_ID = 'roadbook-info'

/** Scrolling by program is animated in the narrow layout, which this leaves out. */
function jump(container: HTMLElement, top: number): void {
  container.scrollTo({ top, behavior: 'instant' })
}

/**
 * Keeps the list where it is through a click: the element that takes the focus would scroll itself
 * into view. A scroll that the program asked for meanwhile stands.
 */
export function preserveRoadbookScroll(wasScrollRequested: () => boolean): void {
  const container = document.getElementById(ROADBOOK_SCROLL_CONTAINER_ID)
  if (!container) return
  const { scrollTop } = container
  const restore = () => {
    if (container.scrollTop !== scrollTop && !wasScrollRequested()) jump(container, scrollTop)
  }
  requestAnimationFrame(() => {
    restore()
    requestAnimationFrame(restore)
  })
}

/** Whether most of a row can be seen. */
export function isInView(uuid: string): boolean {
  const list = document.getElementById(ROADBOOK_SCROLL_CONTAINER_ID)?.getBoundingClientRect()
  const row = document.querySelector(`.waypoint[data-uuid="${CSS.escape(uuid)}"]`)?.getBoundingClientRect()
  if (!list || !row) return !list
  const middle = (row.top + row.bottom) / 2
  return list.top < middle && middle < list.bottom
}

/** Brings a row to the top of the list, with this much of what stands before it. */
export function scrollRowToTop(row: HTMLElement, above = 0): void {
  const container = document.getElementById(ROADBOOK_SCROLL_CONTAINER_ID)
  if (!container) return
  const distance = row.getBoundingClientRect().top - container.getBoundingClientRect().top - above
  // On a long way every row that flies past would be drawn.
  const isFar = Math.abs(distance) > 3 * container.clientHeight
  container.scrollTo({
    left: 0,
    top: container.scrollTop + distance,
    behavior: isFar ? 'instant' : 'auto',
  })
}

export function scrollListToStart(): void {
  const container = document.getElementById(ROADBOOK_SCROLL_CONTAINER_ID)
  if (container) jump(container, 0)
}

/** Notes which row stands at the top of the list; the result brings it back there once the rows are new ones. */
export function holdTopRow(): () => void {
  const container = document.getElementById(ROADBOOK_SCROLL_CONTAINER_ID)
  const edge = container?.getBoundingClientRect().top ?? 0
  const isInView = (row: Element) => row.getBoundingClientRect().bottom > edge
  const held = [...(container?.querySelectorAll<HTMLElement>('.waypoint') ?? [])].find(isInView)
  if (!container?.scrollTop || !held) return () => {}
  const before = held.getBoundingClientRect().top
  return () => {
    const row = container.querySelector(`.waypoint[data-uuid="${CSS.escape(held.dataset.uuid ?? '')}"]`)
    if (row) jump(container, container.scrollTop + row.getBoundingClientRect().top - before)
  }
}
