import { randomUUID } from 'node:crypto'
import type { ClipboardContent } from '@/api/platformAPI'
import { Queue } from '@/utils/data/queue'
import type { Clipboard } from '../runtime'
import type { WindowList } from './windowList'

const TYPES = { text: 'text/plain', html: 'text/html', rtf: 'text/rtf', image: 'image/png' } as const

/** Travels with each copy, so that a paste knows whether the clipboard holds what this program has copied. */
const STAMP = 'application/x-velmora-copy'

type Formats = Map<string, string | Uint8Array>

/**
 * The system's clipboard, reached through a page, which may refuse while it has no focus. What the
 * program itself copied is kept whole beside it: browsers hand over only some formats.
 */
export class PageClipboard implements Clipboard {
  private own: Formats = new Map()
  private readonly stamp = randomUUID()
  /** False while the system's clipboard would not take the last copy. */
  private shared = true
  /** A quick hand pastes what is still on its way to the system's clipboard. */
  private readonly writing = new Queue()

  constructor(private readonly windows: WindowList) {}

  readText = () => this.readAsText(TYPES.text)
  readHTML = () => this.readAsText(TYPES.html)
  readRTF = () => this.readAsText(TYPES.rtf)
  readImage = () => this.readAsText(TYPES.image)

  async readBuffer(format: string): Promise<Uint8Array> {
    const content = (await this.read()).get(format) ?? ''
    return typeof content === 'string' ? new TextEncoder().encode(content) : content
  }

  async availableFormats(): Promise<string[]> {
    return [...(await this.read()).keys()]
  }

  async write(content: ClipboardContent): Promise<void> {
    const formats = Object.entries(TYPES).map(
      ([slot, type]) => [type, content[slot as keyof typeof TYPES]] as const,
    )
    await this.replace(new Map(formats.filter((format): format is [never, string] => Boolean(format[1]))))
  }

  async writeBuffer(format: string, data: Uint8Array): Promise<void> {
    await this.replace(new Map([[format, data]]))
  }

  async clear(): Promise<void> {
    await this.replace(new Map())
  }

  private async readAsText(type: string): Promise<string> {
    const content = (await this.read()).get(type) ?? ''
    return typeof content === 'string' ? content : new TextDecoder().decode(content)
  }

  private get page() {
    return (this.windows.focused ?? this.windows.all[0])?.webContents
  }

  private async read(): Promise<Formats> {
    await this.writing.settled()
    const system = this.shared && (await this.page?.ask('readClipboard').catch(() => undefined))
    // A busy system may still show the copy before the last, or nothing at all.
    if (!system || system[STAMP] === this.stamp || Object.keys(system).length === 0) return this.own
    return new Map(Object.entries(system).filter(([type]) => type !== STAMP))
  }

  private replace(formats: Formats): Promise<void> {
    this.own = formats
    const texts = [...formats].filter((format): format is [string, string] => typeof format[1] === 'string')
    const content = Object.fromEntries([...texts, [STAMP, this.stamp]])
    // One after the other: the last copy must not be overtaken by the one before.
    return this.writing.add(async () => {
      const written = this.page?.ask('writeClipboard', content)
      this.shared = written !== undefined && (await written.then(() => true).catch(() => false))
    })
  }
}
