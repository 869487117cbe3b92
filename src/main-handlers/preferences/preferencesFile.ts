import {
  closeSync,
  copyFileSync,
  existsSync,
  fsyncSync,
  openSync,
  readFileSync,
  unlinkSync,
  writeFileSync,
} from 'node:fs'
import type { StoredPreferences } from '@/api/platformAPI'
import {
  defaultPreferences,
  PREFERENCE_KEYS,
  type PreferenceChanges,
  type ViewConfig,
} from '@/configs/preferences'
import { soundPreferences } from '@/configs/soundPreferences'
import type { Rectangle } from '@/runtime/runtime'
import { parseLeadingJsonObject } from '@/utils/files/brokenJson'
import { moveFileSync } from '../files/moveFile'

interface Config {
  mapPosition: object
  user?: { authentication_token?: unknown }
}

/** Every file that the program has written holds a map position; a record without one is damaged. */
function isConfig(value: unknown): value is Config {
  const position = (value as Partial<Config> | null)?.mapPosition
  return typeof position === 'object' && position !== null && !Array.isArray(position)
}

function parse(text: string | null): unknown {
  try {
    return JSON.parse(text ?? '')
  } catch {
    return null
  }
}

function readText(path: string): string | null {
  try {
    return readFileSync(path, 'utf8')
  } catch {
    return null
  }
}

function replaceFileSync(path: string, text: string): void {
  const temporary = `${path}.tmp`
  try {
    const file = openSync(temporary, 'w', 0o600)
    try {
      writeFileSync(file, text)
      fsyncSync(file)
    } finally {
      closeSync(file)
    }
    moveFileSync(temporary, path)
  } catch (error) {
    console.error('The preferences could not be written', error)
    if (existsSync(temporary)) unlinkSync(temporary)
  }
}

/**
 * `view_config.json` and its backup. All windows share one record, read once and written whole
 * whenever a window changes a part of it.
 */
export class PreferencesFile {
  private readonly backup: string
  private stored: Partial<ViewConfig> | null = null
  private recovered = false
  /** The sign-in token that files of older versions carry. */
  readonly exposedToken: string = ''

  constructor(
    private readonly path: string,
    private readonly home: string,
  ) {
    this.backup = `${path}.backup`
    if (!existsSync(path)) return
    const own = parse(readText(path))
    this.recovered = !isConfig(own)
    const found = isConfig(own) ? own : this.recover()
    const { user, ...rest } = soundPreferences(found)
    // A sign-in outlives the damage around it.
    const { authentication_token = '', ...account } = user ?? soundPreferences(own).user ?? {}
    this.exposedToken = String(authentication_token)
    this.stored = 'email' in account ? { ...rest, user: account as ViewConfig['user'] } : rest
  }

  read(): StoredPreferences | null {
    return this.stored && { preferences: this.stored, recovered: this.recovered }
  }

  /** Where the user had the last window; what is not known is left to the system. */
  get windowBounds(): Partial<Rectangle> {
    const { x, y, width, height }: Partial<Rectangle> = this.stored?.windowBounds ?? {}
    return {
      ...(x !== undefined && { x }),
      ...(y !== undefined && { y }),
      ...(width && { width }),
      ...(height && { height }),
    }
  }

  /** Takes over a window's changes and has them on disk when it returns. */
  change(changes: PreferenceChanges): void {
    const sound = soundPreferences(changes)
    const gone = PREFERENCE_KEYS.filter((key) => changes[key] === null && !(key in sound))
    const next = { ...this.stored, ...sound }
    for (const key of gone) delete next[key]
    this.stored = next
    this.recovered = false
    this.write()
  }

  /** Takes a token of older versions out of the file and of its backup. */
  removeExposedToken(): void {
    for (const path of [this.path, this.backup]) {
      const config = parseLeadingJsonObject(readText(path) ?? '')
      if (!isConfig(config) || config.user?.authentication_token === undefined) continue
      delete config.user.authentication_token
      replaceFileSync(path, JSON.stringify(config, null, 2))
    }
  }

  /** The first whole record at the start of the backup, or else of the file itself. */
  private recover(): unknown {
    console.error('The preferences are damaged, attempting recovery')
    for (const path of [this.backup, this.path]) {
      const found = parseLeadingJsonObject(readText(path) ?? '')
      if (!isConfig(found)) continue
      console.warn(`Recovered the preferences from ${path}`)
      return found
    }
    return {}
  }

  private write(): void {
    const whole = { ...defaultPreferences(this.home), ...this.stored }
    if (whole.user) {
      const { authentication_token: _, ...account } = whole.user
      whole.user = account
    }
    const text = JSON.stringify(whole, null, 2)
    const before = readText(this.path)
    if (before === text) return
    try {
      // A damaged file must not push the good backup out.
      if (isConfig(parse(before))) copyFileSync(this.path, this.backup)
    } catch (error) {
      console.warn('Could not create backup, proceeding anyway', error)
    }
    replaceFileSync(this.path, text)
  }
}
