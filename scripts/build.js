/** Builds the program when its sources differ from those of the last build. */
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { once } from './once.js'
import { root, run } from './setup.js'

const SOURCES = ['src', 'resources/icons', 'index.html', 'vite.config.ts', 'package-lock.json']

/** @param {string} path @returns {string[]} */
function filesIn(path) {
  if (!statSync(path).isDirectory()) return [path]
  return readdirSync(path, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && !entry.name.endsWith('.test.ts'))
    .map((entry) => join(entry.parentPath, entry.name))
}

/** Changes with every edit, without reading the files. */
function stateOfSources() {
  const hash = createHash('sha1').update(process.env.ORGANIZER_SUITE ?? '')
  for (const file of SOURCES.flatMap((source) => filesIn(join(root, source))).sort()) {
    const { mtimeMs, size } = statSync(file)
    hash.update(`${file}:${mtimeMs}:${size}\n`)
  }
  return hash.digest('hex')
}

export function build() {
  const stamp = join(root, 'dist', 'sources')
  const state = stateOfSources()
  const isBuilt = () => existsSync(stamp) && readFileSync(stamp, 'utf8') === state
  once(join(root, 'dist', 'building'), isBuilt, () => {
    console.log('Building the program…')
    run(process.execPath, [join(root, 'node_modules/vite/bin/vite.js'), 'build', '--app', '--logLevel=warn'])
    writeFileSync(stamp, state)
  })
}
