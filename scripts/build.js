/** Builds the program when its sources differ from those of the last build. */
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { once } from './once.js'
import { root, run } from './setup.js'

const SOURCES = [
  'src',
  'scripts/update.js',
  'resources/icons',
  'index.html',
  'vite.config.ts',
  'package-lock.json',
]

/** @param {string} path @returns {string[]} */
function filesIn(path) {
  if (!statSync(path).isDirectory()) return [path]
  return readdirSync(path, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && !entry.name.endsWith('.test.ts'))
    .map((entry) => join(entry.parentPath, entry.name))
}

/** Changes with every edit, without reading the files. */
function stateOfSources() {
  const hash = createHash('sha1')
  for (const file of SOURCES.flatMap((source) => filesIn(join(root, source))).sort()) {
    const { mtimeMs, size } = statSync(file)
    hash.update(`${file}:${mtimeMs}:${size}\n`)
  }
  return hash.digest('hex')
}

/** Builds what is to be started, with the organiser suite where it is "on"; gives the core's file. */
export function build(suite = process.env.ORGANIZER_SUITE ?? '') {
  const prefix = suite === 'on' ? 'organizer-' : ''
  const [stamp, lock] = ['sources', 'building'].map((name) => join(root, 'dist', prefix + name))
  const state = stateOfSources()
  const isBuilt = () => existsSync(stamp) && readFileSync(stamp, 'utf8') === state
  once(lock, isBuilt, () => {
    console.log('Building the program…')
    const vite = join(root, 'node_modules/vite/bin/vite.js')
    run(process.execPath, [vite, 'build', '--app', '--logLevel=warn'], { ORGANIZER_SUITE: suite })
    writeFileSync(stamp, state)
  })
  return join(root, 'dist', `${prefix}core/main.js`)
}
