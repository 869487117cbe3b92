import type { MenuItemState } from '@/api/channels'
import type { Editor } from './editor'
import type { MenuEntry, PageClick } from './entry'

/** Every item that has rules, with what they say about an editor. */
export function menuStates(
  entries: MenuEntry[],
  editor: Editor,
  /** Whether the page can do what a click asks of it; an item that leads nowhere is disabled. */
  canDo: (click: PageClick) => boolean,
): MenuItemState[] {
  const states: MenuItemState[] = []
  for (const { id, visible, enabled, checked, carries, click, submenu } of entries) {
    const leadsNowhere = typeof click === 'object' && !canDo(click)
    if (id && (visible || enabled || checked || carries || leadsNowhere))
      states.push({
        id,
        ...(visible && { visible: visible(editor) }),
        ...((enabled || leadsNowhere) && { enabled: !leadsNowhere && (enabled?.(editor) ?? true) }),
        ...(checked && { checked: checked(editor) }),
        ...carries?.(editor),
      })
    if (submenu) states.push(...menuStates(submenu, editor, canDo))
  }
  return states
}
