import type { LayeredElement, TextElement } from '@/model/elements'
import type { Route, Waypoint } from '@/model/types'
import type { CellContext } from '@/utils/drawing/cellTexts/cellContext'
import { textContent } from '@/utils/drawing/cellTexts/textContent'

const DRAWINGS = ['tulip', 'notes', 'organizerNotes'] as const

/** A record with its texts as they are shown; the same one while they stay so. */
const written = new WeakMap<Waypoint, { texts: string; waypoint: Waypoint }>()

/**
 * The waypoints with the texts that follow them, such as distances, headings and the names of controls, as
 * the rows show them. The editor works these out whenever it draws them, and other readers of the file take
 * what it says.
 */
export function withShownTexts(route: Route): readonly Waypoint[] {
  const current = route.waypoints.slice()
  let next: Waypoint | undefined
  for (let index = current.length - 1; index >= 0; index--) {
    const waypoint = current[index]!
    if (!waypoint.show) continue
    current[index] = asShown(waypoint, { route, next })
    next = waypoint
  }
  return current
}

const follows = (element: LayeredElement): element is TextElement =>
  element.type === 'Text' && Boolean(element.smartTag || element.src?.includes('${'))

function asShown(waypoint: Waypoint, { route, next }: { route: Route; next?: Waypoint }): Waypoint {
  const { settings, current_style: format } = route
  const shown: Partial<Waypoint> = {}
  const texts: string[] = []
  for (const kind of DRAWINGS) {
    const drawing = waypoint[kind]
    if (!drawing?.elements?.some(follows)) continue
    const context: CellContext = { kind, format, settings, waypoint, next }
    const elements = drawing.elements.map((element) => {
      if (!follows(element)) return element
      const text = textContent(element, context)
      texts.push(text)
      return { ...element, text }
    })
    Object.assign(shown, { [kind]: { ...drawing, elements } })
  }
  if (!texts.length) return waypoint
  const all = texts.join('\0')
  const known = written.get(waypoint)
  if (known?.texts === all) return Object.assign(known.waypoint, { waypointid: waypoint.waypointid })
  const renewed = { ...waypoint, ...shown }
  written.set(waypoint, { texts: all, waypoint: renewed })
  return renewed
}
