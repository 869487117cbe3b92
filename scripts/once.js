import { mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { uptime } from 'node:os'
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
    const age = Date.now() - statSync(lock).mtimeMs
    // Since the computer has started again, the number may be another process's.
    const isLeft = age > STALE_MS || age > uptime() * 1000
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
  // The first try may only have cleared away what a killed start has left.
  for (let tries = 1; !take(lock); tries++) {
    if (tries === 2) console.log('Waiting for another start, which is getting the program ready…')
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 200)
  }
  const giveBack = () => rmSync(lock, { force: true })
  // Work that fails ends the process.
  process.once('exit', giveBack)
  try {
    if (!isDone()) work()
  } finally {
    process.off('exit', giveBack)
    giveBack()
  }
}
