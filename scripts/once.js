import { mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

const STALE_MS = 10 * 60_000

/** @param {number} pid */
function isRunning(pid) {
  try {
    process.kill(pid, 0)
    return true
  } catch (error) {
    return /** @type {NodeJS.ErrnoException} */ (error).code !== 'ESRCH'
  }
}

/** @param {string} lock False while another process has it. */
function take(lock) {
  try {
    writeFileSync(lock, String(process.pid), { flag: 'wx' })
    return true
  } catch (error) {
    if (/** @type {NodeJS.ErrnoException} */ (error).code !== 'EEXIST') throw error
  }
  try {
    const isLeft = Date.now() - statSync(lock).mtimeMs > STALE_MS
    if (isLeft || !isRunning(Number(readFileSync(lock, 'utf8')))) rmSync(lock)
  } catch {
    // It has just been given back.
  }
  return false
}

/**
 * Does work that two starts must not do at the same time: the second waits and finds it done.
 * @param {string} lock The path of a file that stands for the work. @param {() => boolean} isDone
 * @param {() => void} work
 */
export function once(lock, isDone, work) {
  if (isDone()) return
  mkdirSync(dirname(lock), { recursive: true })
  while (!take(lock)) Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 200)
  try {
    if (!isDone()) work()
  } finally {
    rmSync(lock, { force: true })
  }
}
