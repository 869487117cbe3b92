/** Rows a little out of view are drawn already when the list scrolls to them. */
const AHEAD = '400px 0px'

const reports = new WeakMap<Element, (visible: boolean) => void>()
let observer: IntersectionObserver | undefined

/** Reports whether an element is in view, now and whenever that changes; the result ends that. */
export function watchVisibility(element: Element, report: (visible: boolean) => void): () => void {
  observer ??= new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting } of entries) reports.get(target)?.(isIntersecting)
    },
    { scrollMargin: AHEAD },
  )
  reports.set(element, report)
  observer.observe(element)
  return () => {
    reports.delete(element)
    observer?.unobserve(element)
  }
}
