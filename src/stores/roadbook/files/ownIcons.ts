import { platform } from '@/api/platformAPI'
import { isIcon, type IconElement } from '@/model/elements'
import { MISSING_ICON } from '@/model/icons/iconLibrary'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { Route, WaypointIcon } from '@/model/types'

/**
 * The oldest roadbooks know the icons of their author's own by their numbers alone. Puts those that are among the
 * user's icons in the place of their placeholders, and tells how many were found.
 */
export async function findOwnIcons({ waypoints }: Route): Promise<number> {
  const { icons } = await platform.icons.list().catch(() => ({ icons: [] }))
  const byNumber = new Map(icons.map((icon) => [icon.legacy_id, icon]))
  const pictures = new Map<IconRecord, string | null>()
  let found = 0

  function replace(placeholder: IconElement | WaypointIcon): void {
    const icon = byNumber.get(placeholder.legacy_id)
    if (placeholder.src !== MISSING_ICON.src || placeholder.legacy_id === undefined || !icon) return
    if (!pictures.has(icon)) pictures.set(icon, platform.icons.pictureSync(icon.id))
    const src = pictures.get(icon)
    if (!src) return
    const { type: _, w: __, options, ...fields } = icon
    // How tall it is, its picture tells.
    Object.assign(placeholder, fields, { src, h: undefined, options: { ...options } })
    found++
  }

  for (const { tulip, notes, waypointIcon } of waypoints) {
    for (const element of [...tulip.elements, ...notes.elements]) if (isIcon(element)) replace(element)
    if (waypointIcon) replace(waypointIcon)
  }
  return found
}
