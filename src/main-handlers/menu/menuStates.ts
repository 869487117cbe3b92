import type { MenuItemState } from '@/api/channels'
import type { Menu } from '@/runtime/runtime'

/** Window ids; null for a window that is gone or was never there. */
export interface MenuUpdateContext {
  senderId: number | null
  focusedId: number | null
  lastFocusedId: number | null
  windowCount: number
}

/** Whether the menu shows the sender's state: all windows share one menu. */
export function shouldAcceptMenuUpdate({
  senderId,
  focusedId,
  lastFocusedId,
  windowCount,
}: MenuUpdateContext): boolean {
  if (senderId === null) return false
  return windowCount <= 1 || senderId === (focusedId ?? lastFocusedId ?? senderId)
}

/** Writes a page's states onto a built menu; ids that it lacks are passed over. */
export function applyMenuUpdates(menu: Menu, states: MenuItemState[]): void {
  for (const { id, visible, enabled, checked } of states) {
    const item = menu.getMenuItemById(id)
    if (!item) continue
    if (visible !== undefined) item.visible = visible
    if (enabled !== undefined) item.enabled = enabled
    if (checked !== undefined) item.checked = checked
  }
}
