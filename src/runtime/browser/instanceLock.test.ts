/*
 * Starts a small HTTP server in a worker as the running instance, then lets a second launch try to
 * take the same profile. The server answers by reporting the request's headers and a list of all
 * processes, taken while the process that hands over still waits for its response. The test then
 * expects the secrets in the headers and not in that list.
 */
import { once } from 'node:events'
import { mkdtempSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { expect, test } from 'vitest'
import { InstanceLock } from './instanceLock'

/** A running instance that looks at the machine's processes while a launch talks to it. */
const RUNNING_INSTANCE = `
const { execSync } = require('node:child_process')
const { parentPort } = require('node:worker_threads')
const server = require('node:http').createServer((request, response) => {
  parentPort.postMessage({ headers: request.headers, processes: execSync('ps -ewwo args').toString() })
  response.end()
})
server.listen(0, '127.0.0.1', () => parentPort.postMessage(server.address().port))
`

test.skipIf(process.platform === 'win32')(
  'a launch hands itself over without showing the key to other users of the machine',
  async () => {
    // A worker has an event loop of its own, so it can answer while `acquire` blocks this thread.
    const instance = new Worker(RUNNING_INSTANCE, { eval: true })
    const [port] = (await once(instance, 'message')) as [number]
    const profile = mkdtempSync(join(tmpdir(), 'profile-'))
    const cookie = 'velmora=the-key'
    const key = 'for launches alone'
    // The pid is that of this test, so the lock counts as running and the hand-over is tried.
    writeFileSync(join(profile, 'instance.json'), JSON.stringify({ pid: process.pid, port, cookie, key }))

    const heard = once(instance, 'message')
    expect(new InstanceLock().acquire(profile, { port: 1, cookie: '', key: '' }, {})).toBe(false)
    const [seen] = (await heard) as [{ headers: object; processes: string }]
    expect(seen.headers).toMatchObject({ cookie, 'x-velmora-launch': key })
    // Finding `/launch` proves that the list did include the command line of the hand-over;
    // without it, the two absences would prove nothing.
    const isShown = ['/launch', 'the-key', key].map((text) => seen.processes.includes(text))
    expect(isShown).toEqual([true, false, false])
    expect(statSync(profile).mode & 0o777).toBe(0o700)
    await instance.terminate()
  },
)
