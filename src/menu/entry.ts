import type { CoreMessages, MenuItemState } from '@/api/channels'
import type { Locale } from '@/configs/i18n'
import type { RouteFlag } from '@/model/types'
import type { MenuRole } from '@/runtime/runtime'
import type { ProgramActions, ProgramMutations } from '@/stores'
import type { ViewFlag } from '@/stores/view/types'
import type { Editor } from './editor'

/** A message for an editor page. */
export interface PageClick {
  message: { [K in keyof CoreMessages]: [channel: K, ...args: CoreMessages[K]] }[keyof CoreMessages]
  /** A window of its own, or only one that is open; otherwise the current one, opened where there is none. */
  to?: 'new window' | 'open window'
}

/** What the core does itself when an item is clicked. */
export interface CoreActs {
  changeLanguage(locale: Locale): void
  checkForUpdates(): void
  closeWindow(): void
  logOut(): void
  openLogs(): void
  openWebPage(address: string): void
  reviewTulips(): void
  writeFeedback(): void
}

/** An item's state, worked out from the roadbook and the view of the window in front. */
export type Rule = (editor: Editor) => boolean

/** One item of the application menu, with everything that core and page need to know of it. */
export interface MenuEntry {
  id?: string
  /** Translated when it is shown. */
  label?: string
  /** Shown as it stands, in place of a label. */
  name?: string
  accelerator?: string
  role?: MenuRole
  separator?: true
  submenu?: MenuEntry[]
  /** `false` for an item that this installation does not have. */
  visible?: Rule | false
  enabled?: Rule
  /** Gives the item a check mark. */
  checked?: Rule
  /** What the core must know to build the menu anew. */
  carries?: (editor: Editor) => Pick<MenuItemState, 'distanceMode' | 'format'>
  click?: PageClick | ((core: CoreActs) => void)
  /** The name under which a click is counted. */
  counted?: string
}

type Args<F> = F extends (...args: infer A) => unknown ? A : never

export const commit = <K extends keyof ProgramMutations & string>(
  mutation: K,
  ...args: Args<ProgramMutations[K]>
): PageClick => ({ message: ['commit', mutation, ...args] })

export const dispatch = <K extends keyof ProgramActions & string>(
  action: K,
  ...[payload]: Args<ProgramActions[K]>
): PageClick => ({ message: payload === undefined ? ['dispatch', action] : ['dispatch', action, payload] })

export const send = (...message: PageClick['message']): PageClick => ({ message })

export const never: Rule = () => false
export const separator: MenuEntry = { separator: true }

/** Switches a part of the view on and off. */
export const viewToggle = (id: string, label: string, flag: ViewFlag & keyof Editor['view']): MenuEntry => ({
  id,
  label,
  checked: ({ view }) => view[flag],
  click: commit('toggleViewProp', flag),
})

/** Switches a setting of the roadbook on and off. */
export const routeToggle = (id: string, label: string, flag: RouteFlag): MenuEntry => ({
  id,
  label,
  checked: ({ route }) => route.settings[flag] === true,
  click: commit('toggleRoadbookSetting', flag),
})

/** A page on the web whose address belongs to the installation; without one there is no item. */
export const webPage = (label: string, address: string, counted?: string): MenuEntry => ({
  label,
  visible: address ? undefined : false,
  click: (core) => core.openWebPage(address),
  counted,
})
