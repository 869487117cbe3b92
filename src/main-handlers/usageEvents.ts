/*
 * Posts usage events from the pages to the configured collector. Events that arise in the core
 * take a detour: their name goes to the current window's page, which holds the client's id. The
 * address is built once at registration, and without it nothing is registered.
 */
import type { UsageEvent } from '@/api/channels'
import { settings } from '@/configs/settings'
import type { Core } from './core'
import { getCurrentWindow } from './windows/currentWindow'
import { onPageMessage } from './windows/pageMessages'

const GIVE_UP_AFTER_MS = 10_000

function collector(): URL | undefined {
  const { VL_ANALYTICS_SERVER, VL_ANALYTICS_ID, VL_ANALYTICS_SECRET } = settings
  // A missing id or an address that does not parse turns counting off instead of throwing at the
  // start.
  if (!VL_ANALYTICS_ID || !URL.canParse(VL_ANALYTICS_SERVER)) return undefined
  const address = new URL(VL_ANALYTICS_SERVER)
  address.searchParams.set('measurement_id', VL_ANALYTICS_ID)
  if (VL_ANALYTICS_SECRET) address.searchParams.set('api_secret', VL_ANALYTICS_SECRET)
  return address
}

function send(address: URL, { name, parameters, clientId, isInternal }: UsageEvent): void {
  // Later entries win, so an event's own parameters cannot replace `page_title`.
  const params = {
    ...parameters,
    ...(settings.VL_WEB_SITE && { page_location: `https://${settings.VL_WEB_SITE}/desktop` }),
    page_title: 'Velmora Desktop',
    ...(isInternal && { traffic_type: 'internal' }),
  }
  // Not awaited: the caller goes on at once, and a network error or the time limit ends in the
  // empty catch.
  fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ client_id: clientId, events: [{ name, params }] }),
    signal: AbortSignal.timeout(GIVE_UP_AFTER_MS),
  }).catch(() => undefined) // A use that is not counted is no loss to the user.
}

/** Counts how the program is used, where the installation names an account to count for. */
export function registerUsageEvents(core: Core): void {
  const { app, ipcMain } = core.runtime
  const address = collector()
  if (!address) return
  // Any text that is not empty blocks, even `0` or `false`.
  if (process.env.CI || process.env.VL_DISABLE_ANALYTICS)
    return console.log('[analytics] CI/VL_DISABLE_ANALYTICS set — Google Analytics requests are blocked')

  onPageMessage(ipcMain, 'usage-event', (_, event) => send(address, event))
  core.events.on('usage', (name) => {
    if (!app.isPackaged) return console.log(`Simulating GA event in development: ${name}`)
    // The client's id lies with the pages.
    const window = getCurrentWindow(core.runtime)
    // With no window open the event is dropped, not kept for later.
    if (window) core.inbox.deliver(window, 'telemetry-track', name)
  })
}
