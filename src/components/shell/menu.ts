/** One entry of an in-page menu. */
export interface MenuItem {
  id?: string
  label?: string
  type?: 'normal' | 'separator' | 'checkbox' | 'radio' | 'submenu'
  click?: (event?: MouseEvent) => void
  enabled?: boolean
  visible?: boolean
  checked?: boolean
  submenu?: MenuItem[]
  icon?: string
}
