import { constants, open } from 'node:fs/promises'
import { Queue } from '@/utils/data/queue'

const MAX_BYTES = 2_000_000

/**
 * Tells how drafted tulips came about. The file names places, and lies in a folder that others may
 * share: it is for its owner alone. Beyond its size it begins anew.
 */
export class DebugLog {
  private readonly queue = new Queue()

  constructor(private readonly path: string) {}

  /** Writes lines together, after those that came before. A log that fails costs nothing else. */
  append(lines: readonly string[]): Promise<unknown> {
    const time = new Date().toISOString()
    const text = lines.map((line) => `${time} ${line.replace(/[\r\n]+/g, ' ')}\n`).join('')
    return this.queue.add(() => this.write(text)).catch(() => undefined)
  }

  private async write(text: string): Promise<void> {
    const { O_APPEND, O_CREAT, O_WRONLY, O_NOFOLLOW = 0 } = constants
    const file = await open(this.path, O_APPEND | O_CREAT | O_WRONLY | O_NOFOLLOW, 0o600)
    try {
      const { size, uid } = await file.stat()
      if (process.getuid && uid !== process.getuid()) return
      await file.chmod(0o600)
      if (size + text.length > MAX_BYTES) await file.truncate(0)
      await file.write(text)
    } finally {
      await file.close()
    }
  }
}
