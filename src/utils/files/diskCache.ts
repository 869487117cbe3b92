/** What a cache needs of the file system; `platform.fileSystem` has it all. */
export interface CacheFiles {
  readFileBuffer(path: string): Promise<Uint8Array>
  /** Never leaves a file half written. */
  writeFile(path: string, data: Uint8Array<ArrayBuffer>): Promise<void>
  mkdir(path: string): Promise<void>
  readDir(path: string): Promise<string[]>
  stat(path: string): Promise<{ size: number; mtime: string }>
  unlink(path: string): Promise<void>
}

export interface CacheRules<T> {
  /** Asked for at every use, so that a cache may be made before its place is known. */
  place(): { files: CacheFiles; folder: string }
  /** Between them stands the key, or what `fileName` makes of it. Other files are left alone. */
  prefix: string
  ending: string
  /** May hold "/" for folders below the cache's own; then the cache can't be swept or capped. */
  fileName?(key: string): string
  /** Throws for bytes that are no such thing. */
  decode(bytes: Uint8Array): T | Promise<T>
  /** How long an entry serves; for ever without. */
  maxAgeMs?: number
  /** For entries that hold their own time, and perhaps their own age. The file's time counts otherwise. */
  timeOf?(value: T): { fetchedAt: number; maxAgeMs?: number }
  /** Kept after every write. */
  maxBytes?: number
  /** Kept by `sweep`. */
  maxFiles?: number
}

interface StoredFile {
  path: string
  size: number
  /** When its content was fetched. */
  time: number
}

/** Files looked at together: thousands at once would use up what a process may open. */
const AT_ONCE = 32

const textOrder = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

/** The oldest files beyond what may be kept. A small old one may stay where a large newer one has to go. */
export function selectEvictions<F extends StoredFile>(
  stored: F[],
  { maxBytes = Infinity, maxFiles = Infinity }: { maxBytes?: number; maxFiles?: number },
): F[] {
  let bytes = 0
  let files = 0
  const newestFirst = stored.toSorted((a, b) => b.time - a.time || textOrder(b.path, a.path))
  return newestFirst.filter(({ size }) => {
    if (files >= maxFiles || bytes + size > maxBytes) return true
    files++
    bytes += size
    return false
  })
}

/**
 * Keeps on disk what was fetched from the network. Only what could be decoded is stored; a stored
 * file that can't be decoded, or is too old, is deleted and fetched again.
 */
export class DiskCache<T> {
  private readonly loads = new Map<string, Promise<T>>()
  /** Of all files; unknown until the first write. */
  private bytes: number | undefined

  constructor(private readonly rules: CacheRules<T>) {}

  pathOf(key: string): string {
    const { prefix, ending, fileName = (text) => text.replace(/[^A-Za-z0-9._-]+/g, '_') } = this.rules
    return `${this.folder}/${prefix}${fileName(key)}${ending}`
  }

  /** The stored entry, or a fetched one. Fails as `fetch` and `decode` do; all who ask meanwhile share the answer. */
  load(key: string, fetch: () => Promise<Uint8Array>): Promise<T> {
    const underWay = this.loads.get(key)
    if (underWay) return underWay
    const load = this.readOrFetch(key, fetch).finally(() => {
      if (this.loads.get(key) === load) this.loads.delete(key)
    })
    this.loads.set(key, load)
    return load
  }

  /** The stored entry if it still serves. */
  async read(key: string): Promise<T | undefined> {
    const path = this.pathOf(key)
    return this.readFile(path, await this.look(path))
  }

  /** Deletes what no longer serves, and the oldest beyond the caps. */
  async sweep(): Promise<void> {
    const kept = await this.eachFile(async (file) => {
      const { timeOf } = this.rules
      if (!timeOf) return this.isOver(file.time) ? this.remove(file) : file
      const value = await this.readFile(file.path, file)
      return value === undefined ? undefined : { ...file, time: timeOf(value).fetchedAt }
    })
    await this.evict(kept, this.rules)
  }

  /** Deletes every entry, or fails when some can't be deleted. */
  async clear(): Promise<void> {
    this.loads.clear()
    await this.eachFile((file) => this.remove(file))
    this.bytes = undefined
    const left = await this.eachFile((file) => file)
    if (left.length) throw new Error(`${left.length} files in ${this.folder} could not be deleted`)
  }

  private get files(): CacheFiles {
    return this.rules.place().files
  }

  private get folder(): string {
    return this.rules.place().folder.replace(/[/\\]+$/, '')
  }

  private async readOrFetch(key: string, fetch: () => Promise<Uint8Array>): Promise<T> {
    const stored = await this.read(key)
    if (stored !== undefined) return stored
    const bytes = await fetch()
    const value = await this.rules.decode(bytes)
    await this.store(key, bytes).catch((error: unknown) =>
      console.warn(`[cache] ${this.pathOf(key)} could not be written:`, error),
    )
    return value
  }

  private async readFile(path: string, file: StoredFile | undefined): Promise<T | undefined> {
    if (!file) return undefined
    const bytes = await this.files.readFileBuffer(path).catch(() => undefined)
    if (!bytes) return undefined
    try {
      const value = await this.rules.decode(bytes)
      const { fetchedAt, maxAgeMs } = this.rules.timeOf?.(value) ?? { fetchedAt: file.time }
      if (!this.isOver(fetchedAt, maxAgeMs)) return value
    } catch {
      // Damaged, or of another version: fetched again like one that is too old.
    }
    return this.remove(file)
  }

  private isOver(fetchedAt: number, maxAgeMs = this.rules.maxAgeMs ?? Infinity): boolean {
    return Date.now() - fetchedAt > maxAgeMs
  }

  private async store(key: string, bytes: Uint8Array): Promise<void> {
    const path = this.pathOf(key)
    const data = new Uint8Array(bytes)
    await this.files.writeFile(path, data).catch(async () => {
      await this.files.mkdir(path.slice(0, path.lastIndexOf('/')))
      await this.files.writeFile(path, data)
    })
    const { maxBytes } = this.rules
    if (maxBytes === undefined) return
    if (this.bytes !== undefined && this.bytes + data.length <= maxBytes) this.bytes += data.length
    else await this.evict(await this.eachFile((file) => file), { maxBytes })
  }

  private async evict(stored: StoredFile[], caps: { maxBytes?: number; maxFiles?: number }): Promise<void> {
    this.bytes = stored.reduce((sum, { size }) => sum + size, 0)
    for (const file of selectEvictions(stored, caps)) {
      await this.remove(file)
      this.bytes -= file.size
    }
  }

  private look(path: string): Promise<StoredFile | undefined> {
    return this.files.stat(path).then(
      ({ size, mtime }) => ({ path, size, time: Date.parse(mtime) }),
      () => undefined,
    )
  }

  private remove({ path }: StoredFile): Promise<undefined> {
    return this.files.unlink(path).then(
      () => undefined,
      () => undefined,
    )
  }

  /** What `visit` answers for each file of the cache, without those that it answers nothing for. */
  private async eachFile(
    visit: (file: StoredFile) => StoredFile | undefined | Promise<StoredFile | undefined>,
  ): Promise<StoredFile[]> {
    const { folder } = this
    const { prefix, ending } = this.rules
    const names = (await this.files.readDir(folder).catch(() => [])).filter(
      (name) => name.startsWith(prefix) && name.endsWith(ending),
    )
    const answers: StoredFile[] = []
    for (let start = 0; start < names.length; start += AT_ONCE) {
      const group = names.slice(start, start + AT_ONCE).map(async (name) => {
        const file = await this.look(`${folder}/${name}`)
        return file && visit(file)
      })
      answers.push(...(await Promise.all(group)).filter((file) => file !== undefined))
    }
    return answers
  }
}
