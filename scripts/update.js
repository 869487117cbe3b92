/**
 * Brings the program's folder to a new version. The running program lays the version ready in a folder of its own,
 * and the next start installs it before it loads anything else. A start that is killed meanwhile, even by a power cut,
 * is finished by the one after it.
 */
import {
  closeSync,
  existsSync,
  fsyncSync,
  mkdirSync,
  openSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { mkdir, readFile, readdir, rm, writeFile } from 'node:fs/promises'
import { dirname, join, relative, sep } from 'node:path'
import { once } from './once.js'

/** Belongs to the installation and lies in a folder that comes with each version. */
const SETTINGS = 'resources/settings.json'

/** @param {string} root */
const placesOf = (root) => {
  const update = join(root, '.update')
  return {
    update,
    /** What differs between the versions, as each of them has it. A file that is not there is not in that version. */
    fresh: join(update, 'new'),
    old: join(update, 'old'),
    /** The names of these files; under its second name the update is to be installed. */
    prepared: join(update, 'prepared.json'),
    agreed: join(update, 'agreed.json'),
  }
}

/** Creates the folders of a file; gives them, up to the root. @param {string} root @param {string} path */
function makeWay(root, path) {
  mkdirSync(dirname(path), { recursive: true })
  const folders = [dirname(path)]
  while (folders[0].length > root.length) folders.unshift(dirname(folders[0]))
  return folders
}

/** Without this a power cut takes back what was created or moved there. @param {Iterable<string>} folders */
function flushFolders(folders) {
  for (const folder of new Set(folders))
    try {
      const handle = openSync(folder, 'r')
      fsyncSync(handle)
      closeSync(handle)
    } catch {
      // Not every system opens a folder.
    }
}

/** @param {string} path */
const orMissing = (path) => readFile(path).catch(() => undefined)

/** What the installation has set stays as it is; addresses that are new with the version join it.
 * @param {Uint8Array | undefined} own @param {Uint8Array | undefined} fresh */
function keepSettings(own, fresh) {
  if (!own || !fresh) return own ?? fresh
  const read = (/** @type {Uint8Array} */ bytes) => JSON.parse(Buffer.from(bytes).toString())
  try {
    return Buffer.from(JSON.stringify({ ...read(fresh), ...read(own) }, null, 2))
  } catch {
    return own
  }
}

/** The files in the folders that a version brings. @param {string} root @param {string[]} names */
async function filesBeside(root, names) {
  const folders = new Set(names.filter((name) => name.includes('/')).map((name) => name.split('/')[0]))
  const found = []
  for (const folder of folders)
    if (existsSync(join(root, folder)))
      for (const entry of await readdir(join(root, folder), { recursive: true, withFileTypes: true }))
        if (entry.isFile())
          found.push(relative(root, join(entry.parentPath, entry.name)).replaceAll(sep, '/'))
  return found
}

/**
 * Lays a version ready. What it does not name, such as installed packages, will stay.
 * @param {string} root The program's folder. @param {Record<string, Uint8Array>} files By their paths in it.
 */
export async function prepareUpdate(root, files) {
  const { update, fresh, old, prepared } = placesOf(root)
  const version = new Map(Object.entries(files).filter(([name]) => !name.endsWith('/')))
  const names = [...version.keys()]
  const stray = names.find((name) => !join(fresh, name).startsWith(fresh + sep))
  if (stray) throw new Error(`${stray} lies outside the program`)
  const settings = keepSettings(await orMissing(join(root, SETTINGS)), version.get(SETTINGS))
  if (settings) version.set(SETTINGS, settings)

  await rm(update, { recursive: true, force: true })
  await mkdir(fresh, { recursive: true })
  const folders = [root, update, fresh]
  /** @param {string} side @param {string} name @param {Uint8Array} content */
  const keep = async (side, name, content) => {
    folders.push(...makeWay(update, join(side, name)))
    await writeFile(join(side, name), content, { flush: true })
  }
  /** @type {Record<'added' | 'changed' | 'removed', string[]>} */
  const differences = { added: [], changed: [], removed: [] }
  for (const name of new Set([...version.keys(), ...(await filesBeside(root, names))])) {
    const [own, theirs] = [await orMissing(join(root, name)), version.get(name)]
    if (own && theirs && Buffer.compare(own, theirs) === 0) continue
    differences[!own ? 'added' : theirs ? 'changed' : 'removed'].push(name)
    if (own) await keep(old, name, own)
    if (theirs) await keep(fresh, name, theirs)
  }
  await writeFile(prepared, JSON.stringify(Object.values(differences).flat()), { flush: true })
  flushFolders(folders)
}

/** Has the next start install what lies ready. @param {string} root */
export function agreeToUpdate(root) {
  const { update, prepared, agreed } = placesOf(root)
  renameSync(prepared, agreed)
  flushFolders([update])
}

/**
 * Gives the program these files as one of the versions has them, in steps that can be done again. Each takes the
 * place of the other at once, so that the program can be started at any moment.
 * @param {string} root @param {string[]} names @param {string} side
 */
function putInPlace(root, names, side) {
  const next = join(dirname(side), 'next')
  const folders = []
  for (const name of names) {
    const [from, to] = [join(side, name), join(root, name)]
    if (!existsSync(from)) {
      rmSync(to, { force: true })
      folders.push(dirname(to))
      continue
    }
    folders.push(...makeWay(root, to))
    writeFileSync(next, readFileSync(from), { flush: true })
    renameSync(next, to)
  }
  flushFolders(folders)
}

/**
 * Installs the version that was agreed to. One that cannot be installed leaves the old one as it was.
 *
 * A start that was killed may leave this file, `start.js` and `once.js` in different versions: what they take from
 * each other keeps its name.
 * @param {string} root
 */
export function installUpdate(root) {
  const { update, fresh, old, agreed } = placesOf(root)
  once(
    join(root, 'dist', 'updating'),
    () => !existsSync(agreed),
    () => {
      const names = JSON.parse(readFileSync(agreed, 'utf8'))
      try {
        if (existsSync(fresh)) putInPlace(root, names, fresh)
      } catch (error) {
        console.error('The update cannot be installed:', error)
        renameSync(fresh, join(update, 'refused'))
      }
      // What was removed comes back before anything that needs it.
      if (!existsSync(fresh)) putInPlace(root, names.reverse(), old)
      rmSync(agreed)
      // Half of the folder must not be taken for an update.
      flushFolders([update])
      rmSync(update, { recursive: true, force: true, maxRetries: 10 })
    },
  )
}
