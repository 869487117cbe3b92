import { existsSync, readdirSync, rmSync } from 'node:fs'
import { rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { moveFile, moveFileSync } from '../files/moveFile'

// Each page keeps its unsaved roadbook in autosave-<page id>.json; a starting page offers every
// recovery-….json. Both happen in one step here, so that a page's restart finds its copy.

function stage(folder: string, name: string, pageId: string): void {
  const taken = existsSync(join(folder, `recovery-${pageId}.json`))
  const target = taken ? `${pageId}-${Date.now()}` : pageId
  moveFileSync(join(folder, name), join(folder, `recovery-${target}.json`))

  const sidecar = join(folder, `autosave-${pageId}.meta.json`)
  const stagedSidecar = join(folder, `recovery-${target}.meta.json`)
  if (existsSync(sidecar)) moveFileSync(sidecar, stagedSidecar)
  // One left behind would name another roadbook's file.
  else rmSync(stagedSidecar, { force: true })
}

/** Turns the auto-saves of every page, or of one, into recovery copies. */
export function stageAutosavesForRecovery(folder: string, onlyPage?: number): void {
  let names: string[]
  try {
    names = readdirSync(folder)
  } catch (error) {
    return console.error('[recovery] cannot list userData:', error)
  }
  for (const name of names) {
    const pageId = /^autosave-(\d+)\.json$/.exec(name)?.[1]
    if (pageId === undefined || (onlyPage !== undefined && Number(pageId) !== onlyPage)) continue
    try {
      stage(folder, name, pageId)
    } catch (error) {
      console.error(`[recovery] cannot stage ${name}:`, error)
    }
  }
  // What a killed program had only begun to write belongs to no copy.
  if (onlyPage !== undefined) return
  for (const name of names)
    if (/^autosave-\d+\.(meta\.json|json\.tmp)$/.test(name)) rmSync(join(folder, name), { force: true })
}

/**
 * Keeps a roadbook while its file is written over, in place of the page's own copy, which is older. The next start
 * offers it if the save is cut short. The result forgets it, unless the page has written a newer one since.
 */
export async function keepDuringSave(
  folder: string,
  pageId: number,
  filepath: string,
  roadbook: string | Uint8Array,
): Promise<() => Promise<void>> {
  const copy = join(folder, `autosave-${pageId}.json`)
  const sidecar = join(folder, `autosave-${pageId}.meta.json`)
  // The page may be writing one of its own.
  const temporary = join(folder, `autosave-${Date.now()}.json.tmp`)
  const options = { mode: 0o600, flush: true }
  try {
    await writeFile(temporary, roadbook, options)
    const { ino } = await stat(temporary)
    await writeFile(sidecar, JSON.stringify({ filepath, savedAt: new Date() }), options)
    await moveFile(temporary, copy)
    return async () => {
      const present = await stat(copy).catch(() => undefined)
      if (present?.ino === ino) await rm(copy, { force: true })
    }
  } catch (error) {
    console.warn('[files] no copy can be kept during a save:', error)
    return () => rm(temporary, { force: true })
  }
}

/** Forgets the auto-save of a page that has closed as its user wished. */
export function discardWindowAutosave(folder: string, pageId: number): void {
  for (const ending of ['.json', '.meta.json', '.json.tmp']) {
    const path = join(folder, `autosave-${pageId}${ending}`)
    try {
      rmSync(path, { force: true })
    } catch (error) {
      console.error('[recovery] cannot remove', path, error)
    }
  }
}
