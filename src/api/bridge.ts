/*
 * Builds the object through which a page talks to the core. A call to a generated member becomes a
 * message on its channel, passes through a wrapped port that turns the arguments into plain
 * values, and ends at the host's port. Facts about the program are asked for once, before the
 * families are assembled, because the path functions and the app family are made from them. Theme
 * and message listeners keep their own records here, so that they can be removed by the function
 * that was given.
 */
import { pathTexts } from '@/utils/files/pathText'
import {
  APP_CHANNELS,
  APP_SYNC_CHANNELS,
  CLIPBOARD_CHANNELS,
  CREDENTIAL_CHANNELS,
  DIALOG_CHANNELS,
  FS_CHANNELS,
  FS_SYNC_CHANNELS,
  ICON_CHANNELS,
  ICON_SYNC_CHANNELS,
  PDF_CHANNELS,
  THEME_BROADCASTS,
  THEME_CHANNELS,
  WINDOW_CHANNELS,
  ZIP_CHANNELS,
  memberOf,
  type FamilyChannels,
  type UsageEvent,
} from './channels'
import { plainValue } from './plainValue'
import type {
  AppRequests,
  ClipboardRequests,
  CredentialRequests,
  DialogRequests,
  FileRequests,
  IconRequests,
  MessagePort,
  PdfRequests,
  PlatformAPI,
  SyncAppInfo,
  SyncFileRequests,
  SyncIconRequests,
  SyncPathName,
  SyncReply,
  Telemetry,
  ThemeChange,
  ThemeRequests,
  WindowRequests,
  ZipRequests,
} from './platformAPI'

type AnyListener = (...args: unknown[]) => void

/** How a host carries messages between one page and the core. */
export interface BridgePort {
  /** Rejects with "Error invoking remote method '<channel>': " and the handler's failure as text. */
  invoke(channel: string, ...args: unknown[]): Promise<unknown>
  /** Blocks the page until the core has answered. */
  sendSync(channel: string, ...args: unknown[]): unknown
  send(channel: string, ...args: unknown[]): void
  /** The listener gets the message's arguments alone; the result removes it. */
  on(channel: string, listener: AnyListener): () => void
  /** The operating system's name, as Node gives it. */
  osPlatform: string
}

/** A member for every channel of a family. */
function members<Family>(
  channels: FamilyChannels<Family>,
  ask: (channel: string, ...args: unknown[]) => unknown,
): Family {
  // The member's name comes from the channel's text, not from the constant's key:
  // 'platform:fs:readFile' yields `readFile(path)`, which calls `ask('platform:fs:readFile',
  // path)`.
  const family = Object.values(channels).map((channel) => [
    memberOf<Family>(channel),
    (...args: unknown[]) => ask(channel, ...args),
  ])
  return Object.fromEntries(family) as Family
}

/**
 * Turns a blocking answer back into a return value or an exception. A reply that is ok without a
 * value gives undefined, which suits requests such as `mkdirSync`; a missing reply, or a failure
 * with no text, throws the general message.
 */
function unwrapSync(answer: unknown): unknown {
  const reply = answer as SyncReply | undefined
  if (reply?.ok) return reply.value
  throw new Error(reply?.error || 'sync fs operation failed')
}

function createAppAdapter(port: BridgePort, info: SyncAppInfo): PlatformAPI['app'] {
  return {
    ...members<AppRequests>(APP_CHANNELS, port.invoke),
    getPathSync: (name: SyncPathName) => info.paths[name] ?? '',
    // Its answer is the text or null itself, not a `SyncReply`, so it bypasses `unwrapSync`.
    readResourceSync: (kind, path) =>
      port.sendSync(APP_SYNC_CHANNELS.READ_RESOURCE_SYNC, kind, path) as string | null,
    version: info.version,
    name: info.name,
    appPath: info.appPath,
    windowId: info.windowId,
    unattended: info.unattended ?? false,
    isDevelopment: info.isDevelopment ?? false,
    settings: info.settings ?? {},
    preferences: info.preferences ?? null,
    rewordedTexts: info.rewordedTexts ?? [],
  }
}

/** All listeners of a page share one subscription to the core's broadcast. */
function createThemeAdapter(port: BridgePort): PlatformAPI['theme'] {
  const listeners = new Set<(change: ThemeChange) => void>()
  let unsubscribe: (() => void) | undefined

  const broadcast = (change: unknown) => {
    // Iterates over a copy, because a set also visits entries added during the loop. A listener
    // added by another one thus waits for the next change, and one removed meanwhile still gets
    // this one.
    for (const listener of [...listeners]) {
      try {
        listener(change as ThemeChange)
      } catch (error) {
        console.error('[ThemeAdapter] listener threw:', error)
      }
    }
  }
  const removeThemeListener = (listener: (change: ThemeChange) => void) => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    unsubscribe?.()
    // Must be cleared, or the `??=` in `onThemeChanged` would keep the used-up remover and not
    // subscribe again.
    unsubscribe = undefined
  }
  return {
    ...members<ThemeRequests>(THEME_CHANNELS, port.invoke),
    onThemeChanged(listener) {
      listeners.add(listener)
      unsubscribe ??= port.on(THEME_BROADCASTS.CHANGED_EVENT, broadcast)
      return () => removeThemeListener(listener)
    },
    removeThemeListener,
  }
}

function createIPCAdapter(port: BridgePort): MessagePort {
  /** Removers by channel, then by the listener that was given. */
  const channels = new Map<string, Map<AnyListener, () => void>>()

  // Ends the subscription and forgets it, so a second removal, or one of an unknown listener or
  // channel, does nothing.
  const remove = (channel: string, listener: AnyListener) => {
    channels.get(channel)?.get(listener)?.()
    channels.get(channel)?.delete(listener)
  }
  const add = (channel: string, key: AnyListener, listener: AnyListener) => {
    // Drops an earlier subscription under the same key first. Otherwise `own.set` would overwrite
    // its remover, and the listener would run twice per message with one subscription that could
    // no longer be ended.
    remove(channel, key)
    const own = channels.get(channel) ?? new Map<AnyListener, () => void>()
    own.set(key, port.on(channel, listener))
    channels.set(channel, own)
  }
  return {
    send: (channel, ...args) => port.send(channel, ...args),
    invoke: (channel, ...args) => port.invoke(channel, ...args) as never,
    on(channel, listener) {
      add(channel, listener as AnyListener, listener as AnyListener)
      return () => remove(channel, listener as AnyListener)
    },
    once(channel, listener) {
      // The key is this call's own, so that `removeListener` leaves it alone.
      const single: AnyListener = (...args) => {
        // Removed before the call, so that a listener that throws, or that sets off another
        // message on this channel, is still not run again.
        remove(channel, single)
        ;(listener as AnyListener)(...args)
      }
      add(channel, single, single)
    },
    removeListener: (channel, listener) => remove(channel, listener as AnyListener),
    // Also ends pending `once` listeners, since they are kept in the same map under their own
    // keys.
    removeAllListeners(channel) {
      for (const removeOne of channels.get(channel)?.values() ?? []) removeOne()
      channels.delete(channel)
    },
  }
}

/** Who sends usage events: an id of the page's storage, so that one installation counts as one user. */
function usageClient(): Pick<UsageEvent, 'clientId' | 'isInternal'> {
  // Made outside the `try`, so that an id exists even when the storage itself throws.
  const fresh = crypto.randomUUID()
  try {
    // An empty stored text counts as no id and is replaced by the fresh one.
    const clientId = localStorage.getItem('vl_ga_client_id') || fresh
    localStorage.setItem('vl_ga_client_id', clientId)
    // Any non-empty text marks the client as internal, even "0" or "false".
    return { clientId, isInternal: Boolean(localStorage.getItem('vl_ga_internal')) }
  } catch {
    // Without usable storage nothing is remembered, and as this runs for each event, the id then
    // holds for that event alone.
    return { clientId: fresh, isInternal: false }
  }
}

function createTelemetryAdapter(port: BridgePort): Telemetry {
  const trackEvent: Telemetry['trackEvent'] = (name, parameters = {}) =>
    port.send('usage-event', { name, parameters, ...usageClient() })
  return {
    trackEvent,
    // The given parameters are spread last, so a `page_location` among them wins over `address`.
    trackPageView: (address, parameters) =>
      trackEvent('page_view', { page_location: address, ...parameters }),
  }
}

/**
 * A start without an answer must not stop the page: an exception is logged, an empty answer is
 * not, and both lead to the same empty facts with window id 0.
 */
function readAppInfo(port: BridgePort): SyncAppInfo {
  try {
    const info = port.sendSync(APP_SYNC_CHANNELS.GET_SYNC_INFO) as SyncAppInfo | undefined
    if (info) return info
  } catch (error) {
    console.error('[platform] the core did not answer at start:', error)
  }
  return { paths: {}, version: '', name: '', appPath: '', workingFolder: '', windowId: 0 }
}

/** Builds the page's `PlatformAPI`, once, before any of the page's own scripts run. */
export function createBridgeAPI(host: BridgePort): PlatformAPI {
  // The arrow functions call the host's methods on the host, so `port.invoke` can be handed to
  // `members` as a bare function without losing its `this`.
  const port: BridgePort = {
    osPlatform: host.osPlatform,
    on: (channel, listener) => host.on(channel, listener),
    // Being async, it turns an exception thrown while copying the arguments into a rejected
    // promise. A function among the arguments becomes undefined but keeps its place, so later
    // arguments do not shift.
    invoke: async (channel, ...args) => host.invoke(channel, ...args.map(plainValue)),
    sendSync: (channel, ...args) => host.sendSync(channel, ...args.map(plainValue)),
    send: (channel, ...args) => host.send(channel, ...args.map(plainValue)),
  }
  // For families whose core side replies with a `SyncReply`; failures surface in the page as
  // exceptions.
  const blocking = (channel: string, ...args: unknown[]) => unwrapSync(port.sendSync(channel, ...args))
  const info = readAppInfo(port)
  return {
    fileSystem: {
      ...members<FileRequests>(FS_CHANNELS, port.invoke),
      ...members<SyncFileRequests>(FS_SYNC_CHANNELS, blocking),
      ...pathTexts(port.osPlatform === 'win32', info.workingFolder),
    },
    clipboard: members<ClipboardRequests>(CLIPBOARD_CHANNELS, port.invoke),
    dialog: members<DialogRequests>(DIALOG_CHANNELS, port.invoke),
    window: members<WindowRequests>(WINDOW_CHANNELS, port.invoke),
    app: createAppAdapter(port, info),
    theme: createThemeAdapter(port),
    ipc: createIPCAdapter(port),
    pdf: members<PdfRequests>(PDF_CHANNELS, port.invoke),
    telemetry: createTelemetryAdapter(port),
    zip: members<ZipRequests>(ZIP_CHANNELS, port.invoke),
    credentials: members<CredentialRequests>(CREDENTIAL_CHANNELS, port.invoke),
    icons: {
      ...members<IconRequests>(ICON_CHANNELS, port.invoke),
      ...members<SyncIconRequests>(ICON_SYNC_CHANNELS, blocking),
    },
    osPlatform: port.osPlatform,
  }
}
