/*
 * Lets pages read, store and delete secrets by name, handing each request to the runtime's secret
 * store whichever page asks.
 */
import { CREDENTIAL_CHANNELS } from '@/api/channels'
import type { CredentialRequests } from '@/api/platformAPI'
import type { Runtime } from '@/runtime/runtime'
import { handleRequests } from './requests'

export function registerCredentialHandlers({ ipcMain, secrets }: Runtime): void {
  handleRequests<CredentialRequests>(ipcMain, CREDENTIAL_CHANNELS, {
    get: (_, name) => secrets.get(name),
    set: (_, name, secret) => secrets.set(name, secret),
    delete: (_, name) => secrets.delete(name),
  })
}
