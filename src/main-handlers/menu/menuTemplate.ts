/*
 * Maps menu entries to the desktop's template, calling itself for submenus with the same editor,
 * translator and click handler. The states are computed once, during the mapping, so a later
 * change of the editor shows only after a new build or an update of the items.
 */
import type { Translate } from '@/configs/i18n'
import type { Editor } from '@/menu/editor'
import type { MenuEntry } from '@/menu/entry'
import type { MenuItemTemplate } from '@/runtime/runtime'

/** The menu as the desktop takes it, with its items in the state that the editor gives them. */
export function menuTemplate(
  entries: MenuEntry[],
  editor: Editor,
  t: Translate,
  click: (entry: MenuEntry) => void,
): MenuItemTemplate[] {
  return entries.map((entry) => {
    if (entry.separator) return { type: 'separator' }
    const { id, label, name, accelerator, role, visible, enabled, checked, submenu } = entry
    // Absent members are left out instead of being set to undefined. The state conditions test for
    // the function, not its result, so a computed `false` is still written. A `name` is shown
    // untranslated and goes before `label`.
    return {
      ...(id && { id }),
      ...((name ?? label) && { label: name ?? t(label!) }),
      ...(accelerator && { accelerator }),
      ...(role && { role }),
      ...(visible && { visible: visible(editor) }),
      ...(enabled && { enabled: enabled(editor) }),
      ...(checked && { type: 'checkbox', checked: checked(editor) }),
      ...(submenu && { submenu: menuTemplate(submenu, editor, t, click) }),
      ...(entry.click && { click: () => click(entry) }),
    }
  })
}
