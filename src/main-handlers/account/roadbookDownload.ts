/*
 * Copies an account's content to disk: a tree of folders, a `.vl2` file for each roadbook, the
 * icons and a log of failures. `fetchAll` keeps a fixed order, because the walk through the
 * folders fills the map by which a roadbook later finds its place. Requests go through `get` and
 * most writes through `keep`; both turn a failure into a line of the log, so that the run
 * continues.
 */
import { existsSync } from 'node:fs'
import { mkdir, symlink, utimes, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { settings } from '@/configs/settings'
import { fieldsOf, listOf, type Fields } from '@/utils/data/unknownFields'
import type { RequestFailure } from '@/utils/network/request'
import type { AccountSignature } from '@/types/account'
import { reasonOf } from '@/utils/data/reasonOf'
import { replaceFile } from '../files/replaceFile'
import { askServer } from './accountServer'
import { idToPath, nameToPath } from './servicePaths'

/** Requests under way together, for folders as for roadbooks. */
const AT_ONCE = 6

const recordsOf = (value: unknown): Fields[] => listOf(value).map(fieldsOf)

async function eachOf<T>(items: readonly T[], work: (item: T) => Promise<void>): Promise<void> {
  const waiting = items.values()
  const worker = async () => {
    // The workers share one iterator, and taking an item from it is synchronous, so no item is
    // worked on twice. With ten items six start at once, and the seventh goes to the first worker
    // that is done.
    for (const item of waiting) await work(item)
  }
  await Promise.all(Array.from({ length: AT_ONCE }, worker))
}

/** The first free name: "Exported Roadbooks", "Exported Roadbooks (1)" … */
export async function makeDownloadFolder(parent: string, name: string): Promise<string> {
  let path = join(parent, name)
  for (let n = 1; existsSync(path); n++) path = join(parent, `${name} (${n})`)
  // Without `recursive` this fails if the name was taken since the check, so a folder that already
  // exists is never handed out as a new one.
  await mkdir(path)
  return path
}

/**
 * Brings an account's folders, roadbooks and icons into a folder of this computer. What fails is noted
 * and the rest goes on.
 */
export class RoadbookDownload {
  /** The lines of `errors.txt`: address, status, its text and the answer, parted by tabs. */
  readonly downloadErrors: string[] = []
  /** The folder of each of the account's folders, by id. */
  private readonly folders = new Map<string, string>()

  constructor(
    private readonly root: string,
    private readonly signature: AccountSignature,
  ) {}

  async fetchAll(userId: unknown): Promise<void> {
    const top = await this.get('/api/v2/folders/')
    if (top) {
      await this.processFolders(top, this.root)
      await this.downloadRoutes(1)
      await this.processIcons(userId)
    }
    // The log is written before the error is thrown, so that the reason for a failed start is on
    // disk too.
    await this.saveErrorLog()
    if (!top) throw new Error('the account does not answer')
  }

  get iconSet(): string {
    return join(this.root, 'icons.json')
  }

  private logDownloadError(address: string, status: number, statusText: string, body = ''): void {
    // Tabs and line breaks within a field become a single space; an entry thus stays one line with
    // three tabs, whatever the server answered.
    const line = [address, status, statusText, body].map((field) => String(field).replace(/[\t\r\n]+/g, ' '))
    this.downloadErrors.push(line.join('\t'))
  }

  private async get(path: string): Promise<Fields | undefined> {
    const address = settings.VL_API_SERVER + path
    try {
      return fieldsOf(await askServer(address, { signature: this.signature }))
    } catch (error) {
      // The status has a column of its own, so a reason such as `404 Not Found` loses its number
      // here.
      const { status = 0, reason, text } = error as RequestFailure
      this.logDownloadError(address, status, reason.replace(`${status} `, ''), text)
      return undefined
    }
  }

  private async keep(what: string, write: () => Promise<void>): Promise<boolean> {
    try {
      await write()
      return true
    } catch (error) {
      // The path stands where a request has its address, and the status is 0 because no server
      // took part.
      this.logDownloadError(what, 0, reasonOf(error))
      return false
    }
  }

  private async processFolders(list: Fields | undefined, parent: string): Promise<void> {
    await eachOf(recordsOf(fieldsOf(list?.Roadbooks).folders), (folder) => this.processFolder(parent, folder))
  }

  private async processFolder(parent: string, folder: Fields): Promise<void> {
    const id = idToPath(folder.id)
    // An id seen before is not entered again, which ends the walk even if folders contain each
    // other. The id is noted below before the first `await`, so two workers cannot both take it.
    if (!id || this.folders.has(id)) return
    // Different names can become the same path: `A/B` and `A?B` both give `A_B`. Such folders
    // share one directory, which `recursive` below accepts.
    const path = join(parent, nameToPath(folder.folder_name))
    this.folders.set(id, path)
    // Without its directory a folder's subfolders are not asked for. Their ids then do not get
    // into the map from here, and their roadbooks go to the root.
    if (!(await this.keep(path, async () => void (await mkdir(path, { recursive: true }))))) return
    // Other programs find a folder by its id; some file systems know no links, and nothing here needs them. One
    // without a name is the folder around it, and no folder may hold itself.
    if (path !== this.root) await symlink(path, join(this.root, id), 'junction').catch(() => undefined)
    await this.processFolders(await this.get(`/api/v2/folders?folder_id=${id}`), path)
  }

  private async downloadRoutes(page: number): Promise<void> {
    const answer = await this.get(`/api/v2/routes?page=${page}`)
    const routes = recordsOf(answer?.routes)
    await eachOf(routes, ({ id }) => this.downloadRoute(idToPath(id)))
    const pages = Number(fieldsOf(answer?.pagination_info).total_pages)
    // Pages follow one another: with a total of 3, page 3 is the last, as 3 > 3 is false. An empty
    // page ends it too, and so does a missing total, which becomes `NaN` and is greater than
    // nothing.
    if (routes.length && pages > page) await this.downloadRoutes(page + 1)
  }

  private async downloadRoute(id: string): Promise<void> {
    const answer = id ? await this.get(`/api/v2/routes/${id}`) : undefined
    if (!answer?.route) return
    const { name, folder_id, updated_at } = fieldsOf(answer.route)
    const folder = this.folders.get(idToPath(folder_id)) ?? this.root
    // The id keeps roadbooks of the same name apart: `Day 1` with id 42 becomes `Day 1 42.vl2`.
    const path = join(folder, `${nameToPath(name) || 'Untitled'} ${id}.vl2`)
    await this.keep(path, async () => {
      await replaceFile(path, JSON.stringify(answer))
      // The file takes the time of the roadbook's last change. A text that is no date gives `NaN`,
      // and the file then keeps the time of writing.
      const changed = new Date(String(updated_at))
      if (!Number.isNaN(changed.getTime())) await utimes(path, changed, changed)
    })
  }

  private async processIcons(userId: unknown): Promise<void> {
    const answer = await this.get(`/api/v2/icons?tab_code=custom&id=${encodeURIComponent(String(userId))}`)
    if (answer) await this.keep(this.iconSet, () => writeFile(this.iconSet, JSON.stringify(answer)))
  }

  private async saveErrorLog(): Promise<void> {
    if (!this.downloadErrors.length) return
    await writeFile(join(this.root, 'errors.txt'), this.downloadErrors.map((line) => `${line}\n`).join(''))
  }
}
