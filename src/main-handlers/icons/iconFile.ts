import { randomUUID } from 'node:crypto'
import { copyFile, readFile, stat } from 'node:fs/promises'
import type { IconRecord } from '@/model/icons/iconRecord'
import { Queue } from '@/utils/data/queue'
import { decodeText } from '@/utils/files/decodeText'
import { replaceFile } from '../files/replaceFile'

interface Reading {
  icons: readonly IconRecord[]
  /** The file holds what could not be read. */
  isDamaged: boolean
  /** Tells whether the file is still the one that was read. */
  state: string
}

function listIn(text: string): unknown {
  try {
    return (JSON.parse(text) as { icons?: unknown } | null)?.icons
  } catch {
    return undefined
  }
}

/** The icons before the place where a file breaks off. */
function listBeforeBreak(text: string): unknown {
  let end = text.length
  // An icon can hold lists of its own, so the last one may begin some steps further up.
  for (let step = 0; step < 20 && end > 0; step++) {
    end = text.lastIndexOf('},{', end - 1)
    const list = end > 0 && listIn(`${text.slice(0, end)}}]}`)
    if (list) return list
  }
  return undefined
}

function parse(text: string): Omit<Reading, 'state'> {
  const whole = listIn(text)
  const found = whole ?? listBeforeBreak(text)
  if (!Array.isArray(found)) return { icons: [], isDamaged: text.trim() !== '' }
  const records = found.filter((icon): icon is IconRecord => typeof icon?.src === 'string')
  const ids = new Set<unknown>()
  const icons = records.map((icon) => {
    const isUsable = typeof icon.id === 'string' && icon.id !== '' && !ids.has(icon.id)
    ids.add(icon.id)
    return isUsable && typeof icon.name === 'string'
      ? icon
      : { ...icon, id: isUsable ? icon.id : randomUUID(), name: String(icon.name ?? '') }
  })
  return { icons, isDamaged: !whole || records.length < found.length }
}

/**
 * `icons.json`, the user's own icons. All windows change it through here, one after the other, so that
 * no change is lost to another.
 */
export class IconFile {
  private held?: Reading
  private readonly queue = new Queue()

  constructor(private readonly iconLibPath: string) {}

  read(): Promise<Reading> {
    return this.queue.add(() => this.load())
  }

  /** Writes what the edit gives; the same list means that there is nothing to write. */
  change(edit: (icons: readonly IconRecord[]) => readonly IconRecord[]): Promise<boolean> {
    return this.queue.add(async () => {
      const { icons, isDamaged } = await this.load()
      const edited = edit(icons)
      if (edited === icons) return false
      if (isDamaged)
        await copyFile(this.iconLibPath, this.iconLibPath.replace(/(\.json)?$/, `.damaged-${Date.now()}$1`))
      await this.write(edited)
      return true
    })
  }

  private async load(): Promise<Reading> {
    const state = await this.state()
    if (!state) await this.write([])
    else if (state !== this.held?.state)
      this.held = { ...parse(decodeText(await readFile(this.iconLibPath))), state }
    return this.held!
  }

  private async write(icons: readonly IconRecord[]): Promise<void> {
    await replaceFile(this.iconLibPath, JSON.stringify({ icons }))
    this.held = { icons, isDamaged: false, state: await this.state() }
  }

  /** Empty where there is no file yet. */
  private async state(): Promise<string> {
    try {
      const { mtimeMs, size, ino } = await stat(this.iconLibPath)
      return `${mtimeMs} ${size} ${ino}`
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return ''
      throw error
    }
  }
}
