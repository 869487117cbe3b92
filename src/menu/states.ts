/*
 * Flattens a menu tree into one list of item states for a given editor, a parent coming before the
 * entries of its submenu.
 */
import type { MenuItemState } from '@/api/channels'
import type { Editor } from './editor'
import type { MenuEntry } from './entry'

/** Every item that has rules, with what they say about an editor. */
export function menuStates(entries: MenuEntry[], editor: Editor): MenuItemState[] {
  const states: MenuItemState[] = []
  for (const { id, visible, enabled, checked, carries, submenu } of entries) {
    // An entry without an id is left out even if it has rules, but its submenu is still searched
    // below. Only the rules that exist add a field, and what `carries` returns is spread last, so
    // it wins over a field of the same name.
    if (id && (visible || enabled || checked || carries))
      states.push({
        id,
        ...(visible && { visible: visible(editor) }),
        ...(enabled && { enabled: enabled(editor) }),
        ...(checked && { checked: checked(editor) }),
        ...carries?.(editor),
      })
    if (submenu) states.push(...menuStates(submenu, editor))
  }
  return states
}
