import { settings } from '@/configs/settings'
import type { Route } from '@/model/types'
import { drawnAssets } from './drawnAssets'
import { lineAt, memberOpening, memberText, storedText } from './storedText'
import { withShownTexts } from './shownTexts'
import { waypointsText } from './waypointTexts'

/** Without what has come in and was undone or deleted: only a redo needs it. */
function storedAssets({ iconAssets = {}, t_addedAssets = [], waypoints }: Route): Route['iconAssets'] {
  const drawn = t_addedAssets.length ? drawnAssets(waypoints) : new Set()
  const kept = Object.entries(iconAssets).filter(([hash]) => !t_addedAssets.includes(hash) || drawn.has(hash))
  return kept.length ? Object.fromEntries(kept) : undefined
}

/** The text of a native roadbook file. */
export function serialize(route: Route): string {
  let text = ''
  for (const part of textParts(route)) text += part
  return text
}

/** The same in parts, for whoever has other things to do between them. */
export function* textParts(route: Route): Generator<string> {
  yield '{\n  "route": '
  let isFirst = true
  for (const member in route) {
    const value = member === 'iconAssets' ? storedAssets(route) : route[member as keyof Route]
    const opening = value === undefined ? '' : memberOpening(member, 2, isFirst)
    if (!opening) continue
    isFirst = false
    yield opening
    if (member === 'waypoints') yield* waypointsText(withShownTexts(route))
    else yield memberText(member, value, 2)
  }
  yield `${lineAt(1)}},\n  "_provenance": ${storedText(settings.VL_PROVENANCE)}\n}`
}
