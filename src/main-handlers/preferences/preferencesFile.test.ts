/*
 * Runs the preferences file against real files in a temporary folder: first start, changes that
 * add up, recovery from damage, repair of single members, and removal of an old token. Most tests
 * write a main file and perhaps a backup, open an instance, and compare what it reads with what
 * lies on disk after a change.
 */
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defaultPreferences, PREFERENCE_KEYS } from '@/configs/preferences'
import { PreferencesFile } from './preferencesFile'

let folder: string
let path: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'preferences-'))
  path = join(folder, 'view_config.json')
  // Damaged files are the point of several tests, so warnings and errors are kept out of the
  // output.
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
})
afterEach(() => rmSync(folder, { recursive: true }))

/**
 * Each call gives a new instance, which has to take its state from the disk as a new start would.
 */
const open = () => new PreferencesFile(path, '/home/me')
const readJson = (file = path) => JSON.parse(readFileSync(file, 'utf8'))
const whole = (changes: object) => JSON.stringify({ ...defaultPreferences(), ...changes }, null, 2)

test('a first start has no file; the first change writes all keys in their order', () => {
  const file = open()
  expect(file.read()).toBeNull()
  file.change({ iconSize: 40 })
  // `user` is the one key without a default, so it is missing until somebody signs in.
  expect(Object.keys(readJson())).toEqual(PREFERENCE_KEYS.filter((key) => key !== 'user'))
  expect(readJson()).toMatchObject({ iconSize: 40, lastOpenDir: '/home/me' })
  // A first write has no earlier file to keep, so neither a backup nor a temporary file may
  // remain.
  expect(readdirSync(folder)).toEqual(['view_config.json'])
})

test('changes of two windows add up', () => {
  const file = open()
  file.change({ user: { email: 'a@b.example', user_id: 1, authentication_token: 'secret' } })
  file.change({ customTileLayers: [{ id: 'custom-tile-1', name: 'Club', url: 'https://x/{z}', tms: false }] })
  file.change({ theme: 'dark' })
  expect(readJson()).toMatchObject({
    theme: 'dark',
    user: { email: 'a@b.example' },
    customTileLayers: [{ name: 'Club' }],
  })
  expect(readFileSync(path, 'utf8')).not.toContain('secret')
  // Null removes the key from the file; it is not stored as a value.
  file.change({ user: null })
  expect(readJson()).not.toHaveProperty('user')
})

const good = whole({ iconSize: 60 })
// Columns: content of the main file, content of the backup (undefined for none), and the icon size
// expected. A whole object followed by leftover bytes still yields its own 35; a cut or empty file
// takes 60 from the backup; with neither usable, the size is absent.
test.each([
  ['an object with leftover bytes', `${whole({ iconSize: 35 })}"x": 1}`, undefined, 35],
  ['a file cut off, with a good backup', whole({ iconSize: 35 }).slice(0, 900), good, 60],
  ['an empty file, with a good backup', '', good, 60],
  ['no map position, with a good backup', '{"iconSize": 35}', good, 60],
  ['a list', '[1]', undefined, undefined],
  ['null', 'null', undefined, undefined],
  ['bytes', '\u0000\uffff{{{', 'also broken', undefined],
])('%s is recovered, and the good backup stays until then', (_, main, backup, iconSize) => {
  writeFileSync(path, main)
  if (backup !== undefined) writeFileSync(`${path}.backup`, backup)
  const file = open()
  expect(file.read()).toMatchObject({ recovered: true })
  expect(file.read()?.preferences.iconSize).toBe(iconSize)
  // This write replaces the damaged main file. If it first copied that file over the backup, the
  // last good state would be lost, which the final line of the test rules out.
  file.change({ theme: 'light' })
  expect(open().read()).toMatchObject({ recovered: false, preferences: { theme: 'light' } })
  if (backup !== undefined) expect(readFileSync(`${path}.backup`, 'utf8')).toBe(backup)
})

test('members of the wrong kind cost themselves only', () => {
  writeFileSync(
    path,
    whole({
      mapPosition: { lat: null, lon: 7, zoom: '3' },
      preferredMapSource: 'google-satellite',
      customTileLayers: [
        null,
        { id: 'custom-tile-1', name: 'a', url: 'https://b' },
        { id: 'custom-tile-2', name: 'c', url: 'file:///c' },
      ],
      recentFiles: 'x',
      folderNames: [],
      iconSize: '25',
      layout: 'sideways',
      activeTool: { name: 'pencil' },
      user: 'me',
    }),
  )
  // Repair goes member by member, also inside objects and lists: `lon` stays 7 while the null
  // `lat` and the text `zoom` take defaults. Of the three layers the null and the `file:` address
  // are dropped, and the one left gains `tms: false`.
  const { preferences } = open().read()!
  expect(preferences).toMatchObject({
    mapPosition: { lat: 39.67218120049277, lon: 7, zoom: 10, pitch: 0, bearing: 0 },
    preferredMapSource: 'map-src-google-sat',
    customTileLayers: [{ id: 'custom-tile-1', name: 'a', url: 'https://b', tms: false }],
  })
  // Keys without a usable value are left out altogether, so a reader has to expect them to be
  // undefined.
  for (const key of ['recentFiles', 'folderNames', 'iconSize', 'layout', 'activeTool', 'user'])
    expect(preferences).not.toHaveProperty(key)
})

test('the width of the roll is kept as a number, also where an earlier version stored its text', () => {
  writeFileSync(path, whole({ pdfRollWidth: '3' }))
  expect(open().read()?.preferences.pdfRollWidth).toBe(3)
})

test('a token of older versions leaves the file and the backup, the user stays', () => {
  const older = whole({ user: { email: 'a@b.example', user_id: 1, authentication_token: 'secret' } })
  writeFileSync(path, older)
  writeFileSync(`${path}.backup`, older)
  const file = open()
  // The token is offered apart from the preferences, whose user no longer carries it, so a caller
  // can store it elsewhere before removing it.
  expect(file.exposedToken).toBe('secret')
  expect(file.read()?.preferences.user).toEqual({ email: 'a@b.example', user_id: 1 })
  file.removeExposedToken()
  // Goes through whatever lies in the folder, since a copy left in a backup or temporary file
  // would still expose the token.
  for (const name of readdirSync(folder))
    expect(readFileSync(join(folder, name), 'utf8')).not.toContain('secret')
  expect(readJson(`${path}.backup`).user).toEqual({ email: 'a@b.example', user_id: 1 })
  expect(existsSync(`${path}.tmp`)).toBe(false)
})
