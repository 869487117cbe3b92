/*
 * Asks a feed for the newest version, downloads its archive, checks signature and version, and
 * hands the unpacked files to the update script. The public methods return at once and tell their
 * outcome through events, failures included. They build on each other: a check stores the release
 * that the download needs, and a finished download sets the flag without which `quitAndInstall`
 * refuses.
 */
import { createPublicKey, verify } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { accessSync, constants } from 'node:fs'
import { strFromU8, unzipSync } from 'fflate'
import { phrase } from '@/configs/i18n'
import { settings } from '@/configs/settings'
import { isNewerVersion } from '@/utils/data/isNewerVersion'
import { agreeToUpdate, prepareUpdate } from '../../../scripts/update.js'
import type { App, AutoUpdater, AutoUpdaterEvents, UpdateInfo } from '../runtime'

/** The installation's feed: a JSON record that tells of the newest version. */
interface Release extends UpdateInfo {
  /** A zip of the program's folder; its address may be relative to the feed's. */
  url: string
  /** The archive's Ed25519 signature, in base64. */
  signature?: string
}

/**
 * Returns `never`, so it can serve as a `catch` handler without changing the promise's type. The
 * first error is kept as the cause.
 */
function tellUnreachable(cause: unknown): never {
  throw new Error(phrase('The update server cannot be reached'), { cause })
}

async function request(address: string | URL): Promise<Response> {
  // `fetch` rejects only when no answer comes at all; a 404 or 500 resolves, hence the check of
  // `ok` below.
  const response = await fetch(address).catch(tellUnreachable)
  if (!response.ok) throw new Error(`The update server answers ${response.status} ${response.statusText}`)
  return response
}

async function download({ body, headers }: Response, onProgress: (percent: number) => void) {
  // A missing header counts as 0, and then no progress is told. With a size of 200, the first 50
  // bytes give 25 percent.
  const size = Number(headers.get('Content-Length'))
  const parts: Uint8Array[] = []
  let received = 0
  for await (const part of body ?? []) {
    parts.push(part as Uint8Array)
    received += (part as Uint8Array).length
    if (size) onProgress((100 * received) / size)
  }
  return Buffer.concat(parts)
}

/** Lets no archive through but the maker's own, and of the promised version: old ones are signed too. */
function openArchive(archive: Buffer, { version, signature }: Release): Record<string, Uint8Array> {
  if (!settings.VL_UPDATE_KEY) throw new Error('This installation names no key for its updates')
  const key = createPublicKey({
    key: Buffer.from(settings.VL_UPDATE_KEY, 'base64'),
    format: 'der',
    type: 'spki',
  })
  // Checked over the archive's raw bytes before anything is unpacked. A missing signature fails
  // here like a wrong one.
  if (!verify(null, archive, key, Buffer.from(String(signature ?? ''), 'base64')))
    throw new Error(phrase('The update does not carry the signature of its maker'))
  const files = unzipSync(archive)
  // An archive without a package.json fails here too, because an empty text is not JSON.
  const held = JSON.parse(strFromU8(files['package.json'] ?? new Uint8Array())) as { version?: string }
  if (held.version !== version) throw new Error(`The update is not version ${version}`)
  return files
}

/** Before anything is downloaded: many programs are installed by somebody else than their user. */
function assertReplaceable(folder: string): void {
  try {
    accessSync(folder, constants.W_OK)
  } catch (cause) {
    throw new Error(phrase('You may not change this program. Ask whoever has installed it.'), { cause })
  }
}

/** Brings the program's folder up to date from the feed that the installation names. */
export class FeedUpdater extends EventEmitter<AutoUpdaterEvents> implements AutoUpdater {
  private release: Release | undefined
  /**
   * Whether the files of `release` have been handed to the update script. A repeated download then
   * only reports success again.
   */
  private isPrepared = false

  constructor(private readonly app: App) {
    super()
  }

  checkForUpdates(): void {
    this.attempt(async () => {
      const release = (await (await request(settings.VL_UPDATE_FEED)).json()) as Release
      // Nothing has checked the shape of the feed's record, so both values are made texts here.
      const info = { version: String(release.version), releaseNotes: String(release.releaseNotes ?? '') }
      if (!isNewerVersion(info.version, this.app.getVersion())) return this.emit('update-not-available', info)
      // Another version makes the earlier preparation worthless; finding the same one again keeps
      // it.
      if (this.release?.version !== info.version) this.isPrepared = false
      // `info` comes last, so the stored version is a text, as the strict comparison in
      // `openArchive` needs.
      this.release = { ...release, ...info }
      this.emit('update-available', info)
    })
  }

  downloadUpdate(): void {
    this.attempt(async () => {
      const { release } = this
      if (!release) throw new Error('No update is known')
      assertReplaceable(this.app.getAppPath())
      if (!this.isPrepared) {
        // With a feed at /updates/feed.json, "program.zip" leads to /updates/program.zip; a full
        // address stands as it is.
        const response = await request(new URL(release.url, settings.VL_UPDATE_FEED))
        const onProgress = (percent: number) => this.emit('download-progress', { percent })
        const archive = await download(response, onProgress).catch(tellUnreachable)
        await prepareUpdate(this.app.getAppPath(), openArchive(archive, release))
        // Set only once the preparation has succeeded, so a failed download can be tried again.
        this.isPrepared = true
      }
      this.emit('update-downloaded')
    })
  }

  quitAndInstall(): void {
    this.attempt(async () => {
      if (!this.isPrepared) throw new Error('No update has been downloaded')
      // Listeners run before the update is agreed to and before the program exits.
      this.emit('before-quit-for-update')
      agreeToUpdate(this.app.getAppPath())
      this.app.relaunch()
      this.app.exit()
    })
  }

  /**
   * The public methods return nothing, so a rejection has to become an event here. As `work` is
   * async, what it throws before its first `await` arrives here too.
   */
  private attempt(work: () => Promise<unknown>): void {
    work().catch((error: unknown) =>
      this.emit('error', error instanceof Error ? error : new Error(String(error))),
    )
  }
}
