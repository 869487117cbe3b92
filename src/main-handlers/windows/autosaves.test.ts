/*
 * Runs the auto-save functions on real files in a temporary folder that each test gets anew. Page
 * id 3 stands in every name, so the tests can follow one copy from `autosave-3` to `recovery-3`.
 */
import { mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { keepDuringSave, stageAutosavesForRecovery } from './autosaves'

let folder: string
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'velmora-autosaves-'))))
afterEach(() => rmSync(folder, { recursive: true }))

test('a save that is cut short leaves one copy to be offered, the newest', async () => {
  writeFileSync(join(folder, 'autosave-3.json'), 'older')
  writeFileSync(join(folder, 'autosave-3.meta.json'), '{}')
  // The returned function is not called, which is how a save cut short looks on disk: the copy and
  // its sidecar stay.
  await keepDuringSave(folder, 3, '/stage.vl2', 'newest')
  stageAutosavesForRecovery(folder)
  expect(readdirSync(folder).sort()).toEqual(['recovery-3.json', 'recovery-3.meta.json'])
  expect(readFileSync(join(folder, 'recovery-3.json'), 'utf8')).toBe('newest')
  expect(readFileSync(join(folder, 'recovery-3.meta.json'), 'utf8')).toContain('/stage.vl2')
})

test('a save that has ended takes its own copy away, but none that the page has written since', async () => {
  const isKept = () => readdirSync(folder).includes('autosave-3.json')
  await (
    await keepDuringSave(folder, 3, '/stage.vl2', 'saved')
  )()
  expect(isKept()).toBe(false)
  const forget = await keepDuringSave(folder, 3, '/stage.vl2', 'saved')
  // Writing aside and renaming gives `autosave-3.json` another inode than the one `keepDuringSave`
  // noted, so `forget` leaves it alone.
  writeFileSync(join(folder, 'autosave-3.json.tmp'), 'edited since')
  renameSync(join(folder, 'autosave-3.json.tmp'), join(folder, 'autosave-3.json'))
  await forget()
  expect(isKept()).toBe(true)
})
