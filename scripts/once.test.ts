/*
 * Runs once against real processes, to show that the work is not doubled and that the lock file is
 * gone afterwards. The first two tests start Node with an inline script that imports once.js by
 * its URL; the last calls it in the test's own process. They share a temporary folder, where each
 * has its own lock.
 */
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, test } from 'vitest'
import { once } from './once.js'

const folder = mkdtempSync(join(tmpdir(), 'velmora-once-'))

test('two starts do the work once, and both find it done', async () => {
  const log = join(folder, 'log')
  // The work is kept busy for half a second, so that the two starts can overlap.
  const script = `
    import { appendFileSync, existsSync } from 'node:fs'
    import { once } from ${JSON.stringify(pathToFileURL(join(import.meta.dirname, 'once.js')).href)}
    const log = ${JSON.stringify(log)}
    once(log + '.lock', () => existsSync(log), () => {
      const end = Date.now() + 500
      while (Date.now() < end);
      appendFileSync(log, 'done ')
    })
    if (!existsSync(log)) process.exitCode = 1`
  const start = () =>
    new Promise((resolve) =>
      spawn(process.execPath, ['--input-type=module', '-e', script]).once('exit', resolve),
    )
  expect(await Promise.all([start(), start()])).toEqual([0, 0])
  expect(readFileSync(log, 'utf8')).toBe('done ')
})

test('work that ends the process leaves nothing behind', () => {
  const lock = join(folder, 'failed')
  const script = `
    import { once } from ${JSON.stringify(pathToFileURL(join(import.meta.dirname, 'once.js')).href)}
    once(${JSON.stringify(lock)}, () => false, () => process.exit(3))`
  expect(spawnSync(process.execPath, ['--input-type=module', '-e', script]).status).toBe(3)
  expect(existsSync(lock)).toBe(false)
})

test('a start that was killed at its work keeps nobody waiting', () => {
  const lock = join(folder, 'lock')
  // spawnSync returns when its child has ended, so the lock names a finished process: the first
  // try clears it, the second takes it.
  writeFileSync(lock, String(spawnSync(process.execPath, ['-e', '']).pid))
  let done = false
  once(
    lock,
    () => done,
    () => (done = true),
  )
  expect([done, existsSync(lock)]).toEqual([true, false])
})
