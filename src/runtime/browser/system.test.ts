/*
 * Checks the keyring-backed secrets against an in-memory store whose entries can be told to throw
 * on construction. Instances made here share that store but not their own memory, so what a second
 * instance finds must have come from the store.
 */
import { homedir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { systemFolders } from './folders'
import { KeyringSecrets } from './system'

/** Stands in for the system's credential store, which refuses so many calls. */
const store = vi.hoisted(() => ({ entries: new Map<string, string>(), refusals: 0 }))
vi.mock('@napi-rs/keyring', () => ({
  Entry: class {
    constructor(
      readonly service: string,
      readonly name: string,
    ) {
      // A count of 1 fails the first construction and lets the retry through; Infinity stays
      // Infinity when decremented, so every attempt fails.
      if (store.refusals-- > 0) throw new Error('AccessDenied')
    }
    getPassword = () => store.entries.get(this.name) ?? null
    setPassword = (secret: string) => void store.entries.set(this.name, secret)
    deletePassword = () => store.entries.delete(this.name)
  },
}))

const usual = join(systemFolders.appData(), 'Velmora')
const start = (profile = usual) => new KeyringSecrets(() => profile)

beforeEach(() => {
  store.entries.clear()
  store.refusals = 0
})

test('each profile has secrets of its own; the usual one finds those of earlier versions', async () => {
  store.entries.set('token', 'mine')
  const other = join(homedir(), 'tests')
  expect([await start().get('token'), await start(other).get('token')]).toEqual(['mine', null])
  // Both calls use a name that carries the profile's path, so the plain entry stays untouched.
  await start(other).set('token', 'theirs')
  await start(other).delete('token')
  expect([...store.entries]).toEqual([['token', 'mine']])
})

test('a store that refuses the first call of a process keeps the secret; one that refuses all says so', async () => {
  store.refusals = 1
  expect(await start().set('token', 'secret')).toBe(true)
  store.refusals = 1
  expect(await start().get('token')).toBe('secret')

  store.refusals = Infinity
  const secrets = start()
  // The write is reported as not kept, yet the same instance still answers from memory.
  expect([await secrets.set('token', 'new'), await secrets.get('token')]).toEqual([false, 'new'])
})
