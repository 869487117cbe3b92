import { spawn } from 'node:child_process'
import { join, resolve } from 'node:path'
import type { Entry } from '@napi-rs/keyring'
import type { Secrets, Shell } from '../runtime'
import { systemFolders } from './folders'

/** The system's own opener: never a shell, so that an address stays one argument. */
const OPENERS: Partial<Record<NodeJS.Platform, string[]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
}

function open(target: string): Promise<void> {
  const [command = 'xdg-open', ...rest] = OPENERS[process.platform] ?? []
  return new Promise((resolve, reject) => {
    const opener = spawn(command, [...rest, target], { detached: true, stdio: 'ignore' })
    opener.once('error', reject).once('spawn', resolve)
    opener.unref()
  })
}

export const shell: Shell = {
  openExternal: open,
  openPath: (path) =>
    open(path).then(
      () => '',
      (error: Error) => error.message,
    ),
}

const SERVICE = 'Velmora'

/** The system's credential store. Where it refuses, secrets stay in memory and are gone at the end. */
export class KeyringSecrets implements Secrets {
  private readonly memory = new Map<string, string>()

  constructor(private readonly profile: () => string) {}

  async get(name: string): Promise<string | null> {
    const kept = this.memory.get(name)
    if (kept !== undefined) return kept
    return this.tryStore(name, (entry) => entry.getPassword())
  }

  async set(name: string, secret: string): Promise<boolean> {
    this.memory.set(name, secret)
    const isKept = await this.tryStore(name, (entry) => {
      entry.setPassword(secret)
      return true
    })
    return isKept ?? false
  }

  async delete(name: string): Promise<void> {
    this.memory.delete(name)
    await this.tryStore(name, (entry) => entry.deletePassword())
  }

  /** Profiles share the store, but no sign-in. */
  private entryName(name: string): string {
    const profile = resolve(this.profile())
    return profile === join(systemFolders.appData(), SERVICE) ? name : `${name} ${profile}`
  }

  private async tryStore<T>(name: string, use: (entry: Entry) => T): Promise<T | null> {
    const attempt = async () => {
      const keyring = await import('@napi-rs/keyring')
      return use(new keyring.Entry(SERVICE, this.entryName(name)))
    }
    // A Linux without a secret service refuses the first call of each process, and no other.
    return attempt()
      .catch(attempt)
      .catch(() => null)
  }
}
