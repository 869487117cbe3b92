import { tallnessOf } from '@/components/cell/pictures'
import { DEFAULT_ICON_WIDTH } from '@/constants'
import type { Route } from '@/model/types'
import { isCode } from '@/utils/drawing/measure/iconBox'

/**
 * Earlier versions stored no height with the author's own icons, whose pictures alone tell it. The notes need it
 * to give each its room.
 */
export async function addOwnIconHeights({
  waypoints,
  iconAssets = {},
}: Pick<Route, 'waypoints' | 'iconAssets'>): Promise<void> {
  const known = new Map<string, Promise<number>>()
  for (const { notes } of waypoints)
    for (const icon of notes.elements) {
      if (icon.type !== 'Icon' || icon.h || isCode(icon)) continue
      const address = icon.options?.src || icon.src || iconAssets[icon.assetHash ?? '']
      if (!address?.startsWith('data:')) continue
      if (!known.has(address)) known.set(address, tallnessOf(address))
      const tallness = await known.get(address)!
      if (tallness !== 1) icon.h = (icon.w || DEFAULT_ICON_WIDTH) * tallness
    }
}
