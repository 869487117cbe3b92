/*
 * Builds the menu under the program's name, with version, updates, languages, guides and quitting.
 * The language lists and the parts for developers and Mac are made once at load; programMenu then
 * puts in what inputs and settings call for. A name is shown untranslated, which is why the
 * version line calls t itself.
 */
import { availableLocales, localesTranslated } from '@/configs/i18n'
import { mapbox_languages } from '@/configs/mapLanguages'
import { settings } from '@/configs/settings'
import type { MenuInputs } from '.'
import { commit, never, separator, webPage, type MenuEntry } from './entry'

const interfaceLanguages = availableLocales.map((locale): MenuEntry => ({
  id: `language-${locale}`,
  name: localesTranslated[locale],
  checked: ({ view }) => view.language === locale,
  // The core changes this language, while the map language below is committed in the page.
  click: (core) => core.changeLanguage(locale),
}))

const mapLanguages = Object.entries(mapbox_languages).map(([code, name]): MenuEntry => ({
  id: `map-language-${code}`,
  name,
  checked: ({ view }) => view.mapAndRoadBookLanguage === code,
  click: commit('setMapAndRoadBookLanguage', code),
}))

function guides(): MenuEntry[] {
  const { VL_GUIDE_CROSS_COUNTRY, VL_GUIDE_ROAD_RALLY, VL_GUIDE_TSD } = settings
  // The heading has no address and so would survive tidy; with no guide at all it must be left out
  // here. If only some addresses are set, webPage marks the other guides invisible.
  if (!VL_GUIDE_CROSS_COUNTRY && !VL_GUIDE_ROAD_RALLY && !VL_GUIDE_TSD) return []
  return [
    separator,
    { label: 'How it works', enabled: never },
    webPage('Cross Country ↗', VL_GUIDE_CROSS_COUNTRY),
    webPage('Road Rally ↗', VL_GUIDE_ROAD_RALLY),
    webPage('Regularity/TSD Rally ↗', VL_GUIDE_TSD),
  ]
}

const forDevelopers: MenuEntry[] = [
  separator,
  { name: 'DEV ONLY ↴', enabled: never },
  { name: 'Reload', role: 'reload' },
  { name: 'Force Reload', role: 'forceReload' },
  { name: 'Toggle Developer Tools', role: 'toggleDevTools' },
  {
    name: 'Tulipwise Review...',
    accelerator: 'CmdOrCtrl+Alt+T',
    click: (core) => core.reviewTulips(),
  },
]

/**
 * The separator belongs to the part, so other platforms get neither the roles nor a gap for them.
 */
const forMac: MenuEntry[] = [separator, { role: 'hide' }, { role: 'hideOthers' }, { role: 'unhide' }]

/** The menu that carries the program's name. */
export const programMenu = ({ t, version, isDevelopment, isMac }: MenuInputs): MenuEntry => ({
  name: 'Velmora',
  submenu: [
    { name: `${t('Version')} ${version}`, enabled: never },
    { name: settings.VL_COPYRIGHT, visible: settings.VL_COPYRIGHT ? undefined : false, enabled: never },
    {
      label: 'Check for updates',
      visible: settings.VL_UPDATE_FEED ? undefined : false,
      click: (core) => core.checkForUpdates(),
    },
    { label: 'Release Notes', click: commit('showReleaseNotes') },
    separator,
    { label: 'System and Menu Language', submenu: interfaceLanguages },
    { label: 'Map and Directions Language', submenu: mapLanguages },
    ...guides(),
    ...(isDevelopment ? forDevelopers : []),
    ...(isMac ? forMac : []),
    separator,
    { label: 'Quit', role: 'quit' },
  ],
})
