/*
 * Turns menu templates into a tree of live items, keeping their changing state apart from the
 * templates. One host object is handed down to every item, nested ones included. State changes
 * reach it through `changed()`, which names no item, so the host has to look at the tree again.
 * Clicks pass to it with the template, because the template's own `click` handler is not called
 * here.
 */
import type { Menu, MenuItemTemplate, MenuRole, NativeMenuItem } from './runtime'

/** What a menu needs of the host that shows it. */
export interface MenuHost {
  /** An item's state has changed since the menu was built. */
  changed(): void
  runRole(role: MenuRole): void
  click(item: NativeMenuItem, template: MenuItemTemplate): void
}

const ROLE_LABELS: Record<MenuRole, string> = {
  undo: 'Undo',
  redo: 'Redo',
  cut: 'Cut',
  copy: 'Copy',
  paste: 'Paste',
  delete: 'Delete',
  selectAll: 'Select All',
  reload: 'Reload',
  forceReload: 'Force Reload',
  toggleDevTools: 'Toggle Developer Tools',
  togglefullscreen: 'Toggle Full Screen',
  minimize: 'Minimize',
  close: 'Close Window',
  help: 'Help',
  hide: 'Hide',
  hideOthers: 'Hide Others',
  unhide: 'Show All',
  quit: 'Quit',
}

/** A plain menu for hosts that draw their own. */
export class MenuModel implements Menu {
  readonly items: MenuItemModel[]

  constructor(template: MenuItemTemplate[], host: MenuHost) {
    this.items = template.map((item) => new MenuItemModel(item, host))
  }

  getMenuItemById(id: string): MenuItemModel | null {
    return this.find((item) => item.id === id)
  }

  find(matches: (item: MenuItemModel) => boolean): MenuItemModel | null {
    for (const item of this.items) {
      // Depth first: an item is tested before its submenu, and the first match ends the search. Of
      // two items with the same id, the earlier in this order is found.
      const found = matches(item) ? item : item.submenu?.find(matches)
      if (found) return found
    }
    return null
  }
}

/**
 * Shared by all menus, so a rebuilt menu gets fresh keys and an old key cannot hit a new item.
 */
let lastKey = 0

export class MenuItemModel implements NativeMenuItem {
  /** Names the item between host and page: many items have no id. */
  readonly key = ++lastKey
  readonly id: string
  readonly label: string
  readonly type: NonNullable<MenuItemTemplate['type']>
  readonly submenu?: MenuModel
  private readonly state: { visible: boolean; enabled: boolean; checked: boolean }

  constructor(
    private readonly template: MenuItemTemplate,
    private readonly host: MenuHost,
  ) {
    const { id = '', role, submenu, visible = true, enabled = true, checked = false } = template
    this.id = id
    this.label = template.label ?? (role ? ROLE_LABELS[role] : '')
    // An empty submenu array still counts as a submenu here and in `click`.
    this.type = template.type ?? (submenu ? 'submenu' : 'normal')
    if (submenu) this.submenu = new MenuModel(submenu, host)
    this.state = { visible, enabled, checked }
  }

  get accelerator(): string | undefined {
    return this.template.accelerator
  }
  get role(): MenuRole | undefined {
    return this.template.role
  }

  get visible(): boolean {
    return this.state.visible
  }
  set visible(value: boolean) {
    this.set('visible', value)
  }
  get enabled(): boolean {
    return this.state.enabled
  }
  set enabled(value: boolean) {
    this.set('enabled', value)
  }
  get checked(): boolean {
    return this.state.checked
  }
  set checked(value: boolean) {
    this.set('checked', value)
  }

  /** What a user's click does: a checkbox flips its mark first. */
  click(): void {
    if (!this.enabled || this.submenu) return
    // The setter tells the host of the new mark before the click goes out, so a handler that reads
    // `item.checked` gets the flipped value.
    if (this.type === 'checkbox') this.checked = !this.checked
    if (this.template.role) this.host.runRole(this.template.role)
    this.host.click(this, this.template)
  }

  /**
   * The three setters meet here. An unchanged value returns early: setting `checked` to true twice
   * calls `changed()` once.
   */
  private set(name: 'visible' | 'enabled' | 'checked', value: boolean): void {
    if (this.state[name] === value) return
    this.state[name] = value
    this.host.changed()
  }
}
