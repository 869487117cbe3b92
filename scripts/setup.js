/** Installs what the program needs and this machine lacks. Runs on a clean clone: nothing but Node is there yet. */
import { spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync, readFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { once } from './once.js'

export const root = fileURLToPath(new URL('..', import.meta.url))

/**
 * Runs a command in the project's folder and ends this process when it fails.
 * @param {string} command @param {string[]} args @param {NodeJS.ProcessEnv} [environment]
 */
export function run(command, args, environment) {
  // npm is a script on Windows, which only a shell starts; no argument here comes from outside.
  const shell = process.platform === 'win32' && command === 'npm'
  const { status, error } = spawnSync(command, args, {
    cwd: root,
    env: { ...process.env, ...environment },
    stdio: 'inherit',
    shell,
  })
  if (error) console.error(error.message)
  if (status !== 0) process.exit(status ?? 1)
}

/** @param {string} path @returns {Record<string, { version?: string, optional?: boolean }>} */
const packagesIn = (path) => JSON.parse(readFileSync(join(root, path), 'utf8')).packages

function packagesAreInstalled() {
  if (!existsSync(join(root, 'node_modules/.package-lock.json'))) return false
  const installed = packagesIn('node_modules/.package-lock.json')
  return Object.entries(packagesIn('package-lock.json')).every(
    ([name, { version, optional }]) => !name || optional || installed[name]?.version === version,
  )
}

/** Browsers that can be the program's windows, by the names and places their installers use. */
const BROWSERS = {
  linux: ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge'],
  darwin: ['Google Chrome', 'Chromium', 'Microsoft Edge'].map(
    (name) => `/Applications/${name}.app/Contents/MacOS/${name}`,
  ),
  win32: ['ProgramFiles', 'ProgramFiles(x86)', 'LOCALAPPDATA'].flatMap((folder) =>
    ['Google\\Chrome\\Application\\chrome.exe', 'Microsoft\\Edge\\Application\\msedge.exe'].map((path) =>
      join(process.env[folder] ?? 'C:\\', path),
    ),
  ),
}

/** @param {string} path */
function isProgram(path) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

export function findBrowser() {
  if (process.env.VL_BROWSER) return process.env.VL_BROWSER
  const names = BROWSERS[/** @type {keyof typeof BROWSERS} */ (process.platform)] ?? BROWSERS.linux
  const folders = process.platform === 'linux' ? (process.env.PATH ?? '').split(delimiter) : ['']
  const found = names
    .flatMap((name) => folders.map((folder) => (folder ? join(folder, name) : name)))
    .filter(isProgram)
  // A snap starts slowly and sees few folders.
  return found.find((path) => !path.startsWith('/snap/')) ?? found[0]
}

/** Leaves the browser's path in the environment, where the program looks for it. */
function setUpBrowser() {
  const mayInstall = process.getuid?.() === 0 && isProgram('/usr/bin/apt-get')
  if (!findBrowser() && mayInstall) {
    console.log('Installing Chromium, which shows the program’s windows…')
    process.env.DEBIAN_FRONTEND = 'noninteractive'
    run('apt-get', ['update', '-qq'])
    run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium', 'fonts-liberation'])
  }
  const browser = findBrowser()
  if (!browser) {
    console.error('Velmora needs Chromium, Google Chrome or Microsoft Edge: please install one of them.')
    process.exit(1)
  }
  process.env.VL_BROWSER = browser
}

export function setUp() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`Velmora needs Node.js 20.19 or newer; this is ${process.versions.node}.`)
    process.exit(1)
  }
  once(join(root, 'dist', 'installing'), packagesAreInstalled, () => {
    console.log('Installing the program’s packages…')
    // An existing folder is brought up to date in place: other runs may be using it.
    const command = existsSync(join(root, 'node_modules')) ? 'install' : 'ci'
    run('npm', [command, '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'])
  })
  setUpBrowser()
}
