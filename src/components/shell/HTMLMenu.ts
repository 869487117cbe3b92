/** One entry of an in-page menu. Absent fields read as an enabled, visible, plain item. */
export interface MenuItem {
  id?: string
  /** Already translated. */
  label?: string
  type?: 'normal' | 'separator' | 'checkbox'
  click?: () => void
  enabled?: boolean
  visible?: boolean
  checked?: boolean
  /** One level deep. */
  submenu?: MenuItem[]
  icon?: unknown
  /** Shows a choice as it will look. */
  style?: '' | 'highlight' | 'red' | 'green' | 'blueish' | 'grey'
}

interface MenuPlace {
  contextMenuData: MenuItem[]
  contextMenuPosition: { x: number; y: number }
}

let place: MenuPlace | undefined

/** Names the state that holds the open menu; until then no menu opens. */
export function initMenu(state: { roadbook: MenuPlace }): void {
  place = state.roadbook
}

/**
 * A context menu. Handlers that share an event add to one menu through `menuOf(event)`; the
 * outermost pops it up.
 */
export class Menu {
  readonly items: MenuItem[] = []

  append(item: MenuItem): void {
    this.items.push(item)
  }

  /** Opens the menu at the pointer. It passes by the store's mutations: a menu changes nothing. */
  popup({ x, y }: { x: number; y: number }): void {
    if (!place) return
    place.contextMenuPosition = { x, y }
    place.contextMenuData = this.items
  }
}

const menus = new WeakMap<Event, Menu>()

/** The menu that the handlers of one event build together. */
export function menuOf(event: Event): Menu {
  const menu = menus.get(event) ?? new Menu()
  menus.set(event, menu)
  return menu
}

/** Opens a menu of these items at the pointer, in place of the browser's own. */
export function openMenu(event: MouseEvent, items: readonly MenuItem[]): void {
  event.preventDefault()
  const menu = menuOf(event)
  for (const item of items) menu.append(item)
  menu.popup(event)
}
