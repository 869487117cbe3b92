import type { Translate } from '@/configs/i18n'
import type { CustomTileLayer } from '@/types/map'
import { accountMenu } from './accountMenu'
import { editMenu } from './editMenu'
import type { MenuEntry } from './entry'
import { fileMenu } from './fileMenu'
import { helpMenu } from './helpMenu'
import { iconsMenu } from './iconsMenu'
import { mapMenu } from './mapMenu'
import { programMenu } from './programMenu'
import { roadbookMenu } from './roadbookMenu'
import { waypointMenu } from './waypointMenu'
import { windowMenu } from './windowMenu'

/** What the menu is made from, beside the state of the window in front. */
export interface MenuInputs {
  t: Translate
  version: string
  isMac: boolean
  isDevelopment: boolean
  /** Oldest first, repeats included. */
  recentFiles: string[]
  customTileLayers: CustomTileLayer[]
  /** The map labels waypoints with their distances, not their numbers. */
  mapWaypointLabelDistance: boolean
  /** The installation has the zones that the map can show. */
  hasRestrictedZones: boolean
}

/** Drops what this installation does not have, and separators with nothing between them. */
function tidy(entries: MenuEntry[]): MenuEntry[] {
  const shown = entries
    .filter(({ visible }) => visible !== false)
    .map((entry) => (entry.submenu ? { ...entry, submenu: tidy(entry.submenu) } : entry))
  const first = shown.findIndex(({ separator }) => !separator)
  const parts = (index: number) => index > first && shown[index + 1]?.separator === undefined
  return shown.filter(({ separator }, index) => !separator || (parts(index) && index < shown.length - 1))
}

/** The program's one menu: the core shows it, the page works out the states of its items. */
export const applicationMenu = (inputs: MenuInputs): MenuEntry[] =>
  tidy([
    programMenu(inputs),
    fileMenu(inputs),
    editMenu(inputs),
    mapMenu(inputs),
    roadbookMenu,
    waypointMenu,
    iconsMenu,
    windowMenu,
    accountMenu(),
    helpMenu(),
  ])
