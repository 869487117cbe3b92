import {
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { dirname, join, sep } from 'node:path'

/** Every file of a version, by its path in the program's folder. */
export type ProgramFiles = Record<string, Uint8Array>

/** Belongs to the installation and lies in a folder that comes with each version. */
const SETTINGS = join('resources', 'settings.json')

/** What the installation has set stays as it is; addresses that are new with the version join it. */
function keepSettings(own: string, fresh: string): void {
  const read = (path: string) => JSON.parse(readFileSync(path, 'utf8')) as object
  try {
    writeFileSync(fresh, JSON.stringify({ ...read(fresh), ...read(own) }, null, 2))
  } catch {
    copyFileSync(own, fresh)
  }
}

function unpack(folder: string, files: ProgramFiles): void {
  for (const [name, content] of Object.entries(files)) {
    const path = join(folder, name)
    if (!path.startsWith(folder + sep)) throw new Error(`${name} lies outside the program`)
    if (name.endsWith('/')) continue
    mkdirSync(dirname(path), { recursive: true })
    writeFileSync(path, content)
  }
}

/**
 * Puts a new version in the place of the old one. What the version does not name, such as installed
 * packages, stays. A replacement that fails half-way leaves the old version as it was.
 */
export function replaceProgram(root: string, files: ProgramFiles): void {
  const workshop = mkdtempSync(join(root, '.update-'))
  const [fresh, old] = [join(workshop, 'new'), join(workshop, 'old')]
  const undo: (() => void)[] = []
  const move = (from: string, to: string) => {
    renameSync(from, to)
    undo.push(() => renameSync(to, from))
  }
  try {
    mkdirSync(old)
    unpack(fresh, files)
    if (existsSync(join(root, SETTINGS)) && existsSync(join(fresh, 'resources')))
      keepSettings(join(root, SETTINGS), join(fresh, SETTINGS))
    for (const name of readdirSync(fresh)) {
      if (existsSync(join(root, name))) move(join(root, name), join(old, name))
      move(join(fresh, name), join(root, name))
    }
  } catch (error) {
    for (const back of undo.reverse()) back()
    throw error
  } finally {
    rmSync(workshop, { recursive: true, force: true })
  }
}
