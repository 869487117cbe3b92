/*
 * Builds the Edit menu, which depends on the platform only for the redo shortcut. Undo, redo and
 * the selection commands are messages to the page, some with rules that read the editor to grey
 * them out; cut, copy and paste name a role and carry no click.
 */
import type { MenuInputs } from '.'
import { send, separator, type MenuEntry } from './entry'

export const editMenu = ({ isMac }: MenuInputs): MenuEntry => ({
  label: 'Edit',
  submenu: [
    {
      id: 'undo',
      label: 'Undo',
      accelerator: 'CmdOrCtrl+Z',
      enabled: ({ canUndo }) => canUndo,
      click: send('undo'),
      counted: 'undo',
    },
    {
      id: 'redo',
      label: 'Redo',
      accelerator: isMac ? 'Shift+Cmd+Z' : 'Ctrl+Y',
      enabled: ({ canRedo }) => canRedo,
      click: send('redo'),
      counted: 'redo',
    },
    separator,
    { label: 'Cut', role: 'cut' },
    { label: 'Copy', role: 'copy' },
    { label: 'Paste', role: 'paste' },
    separator,
    {
      id: 'edit-box-select',
      label: 'Box Select',
      accelerator: 'CmdOrCtrl+B',
      click: send('toggle-bbox-mode'),
    },
    { id: 'edit-select-all', label: 'Select All', accelerator: 'CmdOrCtrl+A', click: send('select-all') },
    separator,
    {
      id: 'edit-delete-selection',
      label: 'Delete Selected',
      // Either kind of selection will do. Index 0 is a real waypoint and -1 stands for none, hence
      // the comparison with 0.
      enabled: ({ hasBoxSelection, selectedIndex }) => hasBoxSelection || selectedIndex >= 0,
      click: send('delete-selection'),
    },
  ],
})
