import { EventEmitter } from 'node:events'
import type { NativeTheme } from '../runtime'
import type { AppWindow } from './appWindow'
import type { WindowList } from './windowList'
import type { SystemColors } from './wire/desktop'

/** The system's colours, as the pages see them, unless the program forces light or dark ones. */
export class Theme extends EventEmitter<{ updated: [] }> implements NativeTheme {
  private source: NativeTheme['themeSource'] = 'system'
  private system: SystemColors = { dark: false, highContrast: false, inverted: false }

  constructor(private readonly windows: WindowList) {
    super()
  }

  get themeSource(): NativeTheme['themeSource'] {
    return this.source
  }
  set themeSource(source: NativeTheme['themeSource']) {
    if (source === this.source) return
    this.source = source
    for (const window of this.windows.all) this.applyTo(window)
    this.emit('updated')
  }

  get shouldUseDarkColors(): boolean {
    return this.source === 'system' ? this.system.dark : this.source === 'dark'
  }
  get shouldUseHighContrastColors(): boolean {
    return this.system.highContrast
  }
  get shouldUseInvertedColorScheme(): boolean {
    return this.system.inverted
  }

  /** So that style sheets, scroll bars and the host's own dialogs follow a forced theme. */
  applyTo({ webContents }: AppWindow): void {
    const value = this.source === 'system' ? '' : this.source
    void webContents.command('Emulation.setEmulatedMedia', {
      features: [{ name: 'prefers-color-scheme', value }],
    })
  }

  /** A page reports what it sees: under a forced theme that says nothing about the system. */
  report(colors: SystemColors): void {
    const before = this.shouldUseDarkColors
    const { dark, highContrast, inverted } = this.system
    this.system = this.source === 'system' ? colors : { ...colors, dark }
    const changed =
      before !== this.shouldUseDarkColors ||
      highContrast !== colors.highContrast ||
      inverted !== colors.inverted
    if (changed) this.emit('updated')
  }
}
