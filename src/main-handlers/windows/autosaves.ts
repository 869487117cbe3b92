import { existsSync, readdirSync, renameSync, rmSync } from 'node:fs'
import { rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

// Each page keeps its unsaved roadbook in autosave-<page id>.json; a starting page offers every
// recovery-….json. Both happen in one step here, so that a page's restart finds its copy.

function stage(folder: string, name: string, pageId: string): void {
  const taken = existsSync(join(folder, `recovery-${pageId}.json`))
  const target = taken ? `${pageId}-${Date.now()}` : pageId
  renameSync(join(folder, name), join(folder, `recovery-${target}.json`))

  const sidecar = join(folder, `autosave-${pageId}.meta.json`)
  const stagedSidecar = join(folder, `recovery-${target}.meta.json`)
  if (existsSync(sidecar)) renameSync(sidecar, stagedSidecar)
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
 * Keeps a roadbook while its file is written over; the next start offers it if that is cut short. The result
 * forgets it.
 */
export async function keepDuringSave(folder: string, filepath: string, roadbook: string | Uint8Array) {
  const now = new Date()
  const copy = join(folder, `autosave-${now.getTime()}.json`)
  const [temporary, sidecar] = [`${copy}.tmp`, copy.replace(/json$/, 'meta.json')]
  const options = { mode: 0o600, flush: true }
  try {
    await writeFile(temporary, roadbook, options)
    await writeFile(sidecar, JSON.stringify({ filepath, savedAt: now }), options)
    // Half a copy must never be offered: the roadbook's own file is still whole then.
    await rename(temporary, copy)
  } catch (error) {
    console.warn('[files] no copy can be kept during a save:', error)
  }
  return async () => {
    for (const path of [copy, sidecar, temporary]) await rm(path, { force: true })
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
