import type { Translate } from '@/configs/i18n'
import { MenuModel, type MenuHost, type MenuItemModel } from '../menu'
import type { Menu, MenuConstructor, MenuItemTemplate, MenuRole } from '../runtime'
import type { AppWindow } from './appWindow'
import type { WindowList } from './windowList'
import type { MenuEntry } from './wire/desktop'

/** Editing commands of the browser, which the page hears as if its user had used the keys. */
const EDITING: Partial<Record<MenuRole, string>> = {
  undo: 'Undo',
  redo: 'Redo',
  cut: 'Cut',
  copy: 'Copy',
  paste: 'Paste',
  delete: 'Delete',
  selectAll: 'SelectAll',
}

const describe = (item: MenuItemModel): MenuEntry => ({
  key: item.key,
  id: item.id,
  label: item.label,
  type: item.type,
  role: item.role,
  accelerator: item.accelerator,
  // A submenu of which nothing is shown leads nowhere.
  enabled: item.enabled && (item.submenu?.items.some(({ visible }) => visible) ?? true),
  checked: item.checked,
  submenu: item.submenu && shown(item.submenu),
})

const shown = (menu: MenuModel): MenuEntry[] => menu.items.filter(({ visible }) => visible).map(describe)

/** The one menu of all windows, drawn by each page as its menu bar. */
export class ApplicationMenu {
  translate: Translate = (text) => text
  private menu: MenuModel | null = null
  /** A click may cross with a new menu on its way. */
  private menuBefore: MenuModel | null = null
  private sending: NodeJS.Immediate | undefined

  constructor(
    private readonly windows: WindowList,
    private readonly quit: () => void,
  ) {}

  readonly Menu: MenuConstructor = {
    buildFromTemplate: (template: MenuItemTemplate[]) => new MenuModel(template, this.host),
    setApplicationMenu: (menu: Menu | null) => {
      if (menu !== this.menu) this.menuBefore = this.menu
      this.menu = menu as MenuModel | null
      this.changed()
    },
    getApplicationMenu: () => this.menu,
  }

  /** The window in which an item is clicked is the one in front, whatever its notices have said so far. */
  click(window: AppWindow, key: number): void {
    this.windows.setFocused(window)
    const isClicked = (item: MenuItemModel) => item.key === key
    const item = this.menu?.find(isClicked) ?? this.menuBefore?.find(isClicked)
    item?.click()
  }

  showOn({ webContents }: AppWindow): void {
    const t = this.translate
    if (this.menu)
      webContents.ask('showMenu', shown(this.menu), { Ctrl: t('Ctrl'), Shift: t('Shift') }).catch(() => {})
  }

  private readonly host: MenuHost = {
    changed: () => this.changed(),
    runRole: (role) => this.runRole(role),
    click: (item, template) => template.click?.(item, this.windows.focused),
  }

  /** Many items change at once: they are sent together. */
  private changed(): void {
    this.sending ??= setImmediate(() => {
      this.sending = undefined
      for (const window of this.windows.all) this.showOn(window)
    })
  }

  private runRole(role: MenuRole): void {
    const window = this.windows.focused ?? this.windows.all[0]
    const editing = EDITING[role]
    if (editing) {
      void window?.webContents.command('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: [editing] })
    } else if (role === 'quit') this.quit()
    else if (role === 'close') window?.close()
    else if (role === 'minimize') window?.minimize()
    else if (role === 'togglefullscreen') window?.toggleFullScreen()
    else if (role === 'reload' || role === 'forceReload') window?.webContents.reload()
    else if (role === 'toggleDevTools') window?.webContents.openDevTools()
  }
}
