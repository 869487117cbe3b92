import { spawnSync } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** How another launch reaches the running instance. Only the profile's owner can read it. */
interface Holder {
  pid: number
  port: number
  cookie: string
}

/** Runs in a process of its own, because the caller has to wait for the answer. */
const HAND_OVER = `
const { request } = require('node:http')
const [port, cookie] = process.argv.slice(1)
const post = request({ host: '127.0.0.1', port, path: '/launch', method: 'POST', headers: { host: 'velmora.localhost', cookie } },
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

function readHolder(path: string): Holder | undefined {
  try {
    return JSON.parse(readFileSync(path, 'utf8')) as Holder
  } catch {
    return undefined
  }
}

/** One instance a profile: a file in the profile says who runs and where it listens. */
export class InstanceLock {
  private path = ''

  /** False when another instance runs; it has then taken over the launch. */
  acquire(profile: string, own: Omit<Holder, 'pid'>, launch: unknown): boolean {
    mkdirSync(profile, { recursive: true })
    this.path = join(profile, 'instance.json')
    const content = JSON.stringify({ pid: process.pid, ...own })
    for (let attempt = 0; attempt < 3; attempt++) {
      try {
        writeFileSync(this.path, content, { flag: 'wx', mode: 0o600 })
        return true
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
      }
      const holder = readHolder(this.path)
      if (holder && isRunning(holder.pid) && this.handOver(holder, launch)) return false
      // Left behind by an instance that ended badly.
      rmSync(this.path, { force: true })
    }
    throw new Error(`The profile ${profile} cannot be locked`)
  }

  release(): void {
    if (readHolder(this.path)?.pid === process.pid) rmSync(this.path, { force: true })
  }

  /** A number can belong to another program by now, so only an answer proves that the instance lives. */
  private handOver({ port, cookie }: Holder, launch: unknown): boolean {
    const { status, signal } = spawnSync(process.execPath, ['-e', HAND_OVER, String(port), cookie], {
      input: JSON.stringify(launch),
      timeout: 10_000,
    })
    // Connected but busy: it will read the launch when it can.
    return status === 0 || signal !== null
  }
}
