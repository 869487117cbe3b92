import { settings } from '@/configs/settings'
import type { Route } from '@/model/types'
import { lineAt, memberOpening, memberText, storedText } from './storedText'
import { waypointsText } from './waypointTexts'

/** The text of a native roadbook file. */
export function serialize(route: Route): string {
  let text = ''
  for (const member in route) {
    const value = route[member as keyof Route]
    const opening = value === undefined ? '' : memberOpening(member, 2, !text)
    if (!opening) continue
    text += opening + (member === 'waypoints' ? waypointsText(route.waypoints) : memberText(member, value, 2))
  }
  const provenance = storedText(settings.VL_PROVENANCE)
  return `{\n  "route": ${text}${lineAt(1)}},\n  "_provenance": ${provenance}\n}`
}
