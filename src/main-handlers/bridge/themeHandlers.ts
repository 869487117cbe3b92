/*
 * Tells pages which theme is in force and lets them choose one. A choice only sets themeSource on
 * nativeTheme; when that reports 'updated', broadcastThemeChange sends the new flags to all
 * windows.
 */
import { THEME_BROADCASTS, THEME_CHANNELS } from '@/api/channels'
import type { ThemeChange, ThemeRequests } from '@/api/platformAPI'
import type { Runtime } from '@/runtime/runtime'
import { handleRequests } from './requests'

/** Every page follows the theme, whichever window chose it. */
function broadcastThemeChange({ BrowserWindow, nativeTheme }: Runtime): void {
  const { shouldUseDarkColors, shouldUseHighContrastColors, shouldUseInvertedColorScheme } = nativeTheme
  // The page finds the same value under isDarkMode and shouldUseDarkColors.
  const change: ThemeChange = {
    isDarkMode: shouldUseDarkColors,
    shouldUseDarkColors,
    shouldUseHighContrastColors,
    shouldUseInvertedColorScheme,
  }
  for (const { webContents } of BrowserWindow.getAllWindows())
    webContents.send(THEME_BROADCASTS.CHANGED_EVENT, change)
}

export function registerThemeHandlers(runtime: Runtime): void {
  const { ipcMain, nativeTheme } = runtime
  // This adds a listener, so registering twice would send each change twice.
  nativeTheme.on('updated', () => broadcastThemeChange(runtime))
  handleRequests<ThemeRequests>(ipcMain, THEME_CHANNELS, {
    isDarkMode: () => nativeTheme.shouldUseDarkColors,
    shouldUseDarkColors: () => nativeTheme.shouldUseDarkColors,
    getThemeSource: () => nativeTheme.themeSource,
    setThemeSource(_, source) {
      nativeTheme.themeSource = source
    },
  })
}
