import type { Route, Waypoint } from '@/model/types'
import type { CellContext } from '@/utils/drawing/cellTexts/cellContext'
import { isControlTag } from '@/utils/drawing/cellTexts/controlTexts'
import { textContent } from '@/utils/drawing/cellTexts/textContent'

/** A record with its texts as they are shown; the same one while they stay so. */
const written = new WeakMap<Waypoint, { texts: string; waypoint: Waypoint }>()

/**
 * The waypoints with their controls' texts as the rows show them. The editor works these out whenever it
 * draws them, and other readers of the file take what it says.
 */
export function withShownTexts({ waypoints, settings, current_style: format }: Route): readonly Waypoint[] {
  let isChanged = false
  const current = waypoints.map((waypoint) => {
    const elements = waypoint.show ? waypoint.notes?.elements : undefined
    if (!elements?.some((one) => one.type === 'Text' && isControlTag(one.smartTag))) return waypoint
    const context: CellContext = { kind: 'notes', format, settings, waypoint }
    const shown = elements.map((one) =>
      one.type === 'Text' && isControlTag(one.smartTag) ? { ...one, text: textContent(one, context) } : one,
    )
    const texts = shown.map((one) => (one.type === 'Text' ? one.text : '')).join('\0')
    if (texts === elements.map((one) => (one.type === 'Text' ? one.text : '')).join('\0')) return waypoint
    isChanged = true
    const known = written.get(waypoint)
    if (known?.texts === texts) return Object.assign(known.waypoint, { waypointid: waypoint.waypointid })
    const renewed = { ...waypoint, notes: { ...waypoint.notes, elements: shown } }
    written.set(waypoint, { texts, waypoint: renewed })
    return renewed
  })
  return isChanged ? current : waypoints
}
