import { spawnSync } from 'node:child_process'
import { chmodSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { writeFailureText } from '@/utils/files/openFailure'
import { LAUNCH_KEY } from './server'

/** How another launch reaches the running instance. Only the profile's owner can read it. */
interface Holder {
  pid: number
  port: number
  cookie: string
  /** Only another launch shows this one. */
  key: string
}

/**
 * Runs in a process of its own, because the caller has to wait for the answer. The secrets come in its
 * environment: every user of the machine can read a command line.
 */
const HAND_OVER = `
const { request } = require('node:http')
const { PORT: port, COOKIE: cookie, KEY: key } = process.env
const post = request({ host: '127.0.0.1', port, path: '/launch', method: 'POST', headers: { host: 'velmora.localhost', cookie, '${LAUNCH_KEY}': key } },
  (answer) => process.exit(answer.statusCode === 200 ? 0 : 1))
post.on('error', () => process.exit(1))
process.stdin.pipe(post)
`

const isRunning = (pid: number): boolean => {
  try {
    process.kill(pid, 0)
    return true
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}

function read(path: string): string {
  try {
    return readFileSync(path, 'utf8')
  } catch {
    return ''
  }
}

const pause = (ms: number) => Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, ms)

/** Copies of roadbooks lie in the profile that others may not read in their own places. */
function keepFromOthers(profile: string): void {
  try {
    chmodSync(profile, 0o700)
  } catch {
    // A folder that belongs to somebody else, or a disk without modes.
  }
}

/** One instance a profile: a file in the profile says who runs and where it listens. */
export class InstanceLock {
  private path = ''
  /** The lock as this instance has written it. */
  private held = ''

  /** False when another instance runs; it has then taken over the launch. */
  acquire(profile: string, own: Omit<Holder, 'pid'>, launch: unknown): boolean {
    this.path = join(profile, 'instance.json')
    const lock = JSON.stringify({ pid: process.pid, ...own })
    try {
      mkdirSync(profile, { recursive: true })
      keepFromOthers(profile)
      for (let attempt = 0; attempt < 20; attempt++) {
        if (this.create(lock)) return true
        const found = read(this.path)
        // It is being written just now, unless it stays like this.
        if (!found && attempt < 10) pause(20)
        else if (this.isAlive(found, launch)) return false
        else this.remove(found)
      }
      throw new Error('Other launches keep taking it.')
    } catch (error) {
      throw new Error(`the profile folder ${profile} cannot be used. ${writeFailureText(error, String)}`)
    }
  }

  release(): void {
    if (this.held) this.remove(this.held)
  }

  private create(lock: string): boolean {
    try {
      writeFileSync(this.path, lock, { flag: 'wx', mode: 0o600 })
      this.held = lock
      return true
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false
      throw error
    }
  }

  /** Takes the lock away if it is still the given one: another launch may have replaced it. */
  private remove(lock: string): void {
    const aside = `${this.path}.${process.pid}`
    try {
      renameSync(this.path, aside)
      if (read(aside) === lock) rmSync(aside)
      else renameSync(aside, this.path)
    } catch {
      // Another launch was faster.
    }
  }

  private isAlive(lock: string, launch: unknown): boolean {
    try {
      const holder = JSON.parse(lock) as Holder
      return isRunning(holder.pid) && this.handOver(holder, launch)
    } catch {
      return false
    }
  }

  /** A number can belong to another program by now, so only an answer proves that the instance lives. */
  private handOver({ port, cookie, key }: Holder, launch: unknown): boolean {
    const { status, signal } = spawnSync(process.execPath, ['-e', HAND_OVER], {
      env: { ...process.env, PORT: String(port), COOKIE: cookie, KEY: key },
      input: JSON.stringify(launch),
      timeout: 10_000,
    })
    // Connected but busy: it will read the launch when it can.
    return status === 0 || signal !== null
  }
}
