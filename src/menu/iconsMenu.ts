/*
 * Describes a fixed menu for the icon library, where each item dispatches an action and none
 * depends on the editor's state.
 */
import { dispatch, type MenuEntry } from './entry'

export const iconsMenu: MenuEntry = {
  label: 'Icons',
  submenu: [
    { id: 'icons-add-icon', label: 'Add Icon To Library...', click: dispatch('addCustomIcon') },
    { id: 'icons-import-icons', label: 'Import Icon Library...', click: dispatch('importIcons') },
    { id: 'icons-import-export', label: 'Export Icon Library...', click: dispatch('exportIcons') },
  ],
}
