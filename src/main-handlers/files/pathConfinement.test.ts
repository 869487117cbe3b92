/*
 * Checks the path rules for Linux, macOS and Windows on whatever system runs the tests, because
 * platform, environment, folders and link lookup are all handed in. A table gives each platform
 * the paths it must allow and those it must refuse, each a test of its own. Two further tests
 * cover a Windows system on another drive and the wording of the refusal.
 */
import { describe, expect, test } from 'vitest'
import { createPathConfinement } from './pathConfinement'

const folders: Record<string, Record<string, string>> = {
  linux: { home: '/home/ana', temp: '/var/tmp/ana', userData: '/home/ana/.config/velmora' },
  darwin: { home: '/Users/ana', temp: '/var/folders/x', userData: '/Users/ana/Library/Velmora' },
  win32: {
    home: 'C:\\Users\\ana',
    temp: 'C:\\Users\\ana\\Temp',
    userData: 'C:\\Users\\ana\\AppData\\Velmora',
  },
}

function confinementOn(platform: string, environment = {}) {
  return createPathConfinement(
    (name) => {
      // Only three folders are known here. Documents, downloads and desktop throw, so each run
      // also shows that a folder without a path is passed over.
      const folder = folders[platform]?.[name]
      if (!folder) throw new Error('no such folder')
      return folder
    },
    {
      platform,
      environment,
      // Knows a single short name and fails for anything else, as for a path that doesn't exist.
      // C:\PROGRA~1\Tool\new.txt is therefore looked up three times, the last time as C:\PROGRA~1.
      realPath(path) {
        if (/^[A-Z]:\\PROGRA~1$/i.test(path)) return 'C:\\Program Files'
        throw new Error('ENOENT')
      },
    },
  )
}

describe.each([
  [
    'linux',
    ['/home/ana/a.vl2', '/media/stick/a.vl2', '/etcetera/a', '/ETC/passwd', '/var/tmp/ana/x'],
    ['/etc/passwd', '/etc', '/home/ana/../../etc/passwd', '/var/tmp/else', '//usr/bin/x', '', undefined, 7],
  ],
  ['darwin', ['/Users/ana/a', '/var/folders/x/y'], ['/ETC/passwd', '/private/var/folders/x/y', '/library/x']],
  [
    'win32',
    [
      'C:\\Users\\ana\\a.vl2',
      'C:\\WindowsRally\\a.vl2',
      'D:\\PROGRA~1\\a',
      '\\\\server\\rally$\\a',
      '\\\\?\\UNC\\server\\rally\\a',
      'c:/users/ANA/x',
    ],
    [
      'c:/windows/system32/x',
      'C:\\Windows.\\x',
      'C:\\Windows \\x',
      'C:\\Windows::$INDEX_ALLOCATION\\x',
      '\\\\?\\C:\\Windows\\x',
      '\\\\.\\C:\\Windows\\x',
      '\\\\.\\PhysicalDrive0',
      '\\\\.\\pipe\\x',
      '\\\\?\\Volume{1}\\x',
      '\\??\\C:\\Users\\ana\\x',
      '\\\\any\\C$\\Windows\\x',
      '\\\\any\\admin$\\x',
      '\\\\any\\IPC$\\x',
      'C:\\PROGRA~1\\Tool\\new.txt',
      'C:\\Users\\ana\\..\\..\\Windows',
      'C:\\W\u0131ndows\\x',
    ],
  ],
])('on %s', (platform, allowed, refused) => {
  const { isPathAllowed } = confinementOn(platform)
  test.each(allowed)('a page may touch %s', (path) => expect(isPathAllowed(path)).toBe(true))
  test.each(refused)('a page may not touch %s', (path) => expect(isPathAllowed(path)).toBe(false))
})

// D:\PROGRA~1 passes in the table because D: is no system drive. With SystemRoot on E: that drive
// is asked too, and the short name leads to C:\Program Files.
test('a system on another drive makes that drive a system drive', () => {
  const { isPathAllowed } = confinementOn('win32', { SystemRoot: 'E:\\Windows' })
  expect(isPathAllowed('E:\\Windows\\x')).toBe(false)
  expect(isPathAllowed('E:\\PROGRA~1\\x')).toBe(false)
})

// The path is judged as /etc/x, but the message keeps the spelling that came in.
test('the refusal quotes the path as the page sent it', () => {
  expect(() => confinementOn('linux').assertPathAllowed('/home/../etc/x')).toThrow(
    '[main-handlers] Path "/home/../etc/x" is outside the allowed directories (it is a system location Velmora does not read or write).',
  )
})
