import { platform } from '@/api/platformAPI'
import { settings } from '@/configs/settings'
import type { ProgramStore } from '@/stores'
import type { UserCredentials } from '@/types/account'
import { AccountFailure, askAccount, userIn } from './askAccount'

/** The address of the archive with a user's roadbooks of earlier years, if there is one. */
export async function getUserRoadbookZipFileUrl(
  email: string,
  authentication_token: string,
): Promise<string | undefined> {
  if (!settings.VL_FUNCTIONS_SERVER) return undefined
  try {
    const address = await askAccount('findArchive', { email, authentication_token })
    if (typeof address === 'string' && address) return address
  } catch (error) {
    if (error instanceof AccountFailure && error.status === 404) return undefined
    throw error
  }
  throw new Error('Unable to generate download URL')
}

/** The record of a user whom the service has confirmed. */
async function confirmedUser(user: Record<string, unknown>): Promise<UserCredentials> {
  const email = String(user.email ?? '')
  const authentication_token = String(user.authentication_token ?? '')
  const archive = await getUserRoadbookZipFileUrl(email, authentication_token)
  return {
    email,
    authentication_token,
    user_id: typeof user.id === 'number' ? user.id : String(user.id ?? ''),
    has_legacy_zip_file: Boolean(archive),
    emailUnverified: user.emailUnverified === true,
  }
}

/** Signs a user in; false where the service refuses. */
export async function signIn(store: ProgramStore, email: string, password: string): Promise<boolean> {
  const user = userIn(await askAccount('signIn', { email, password }))
  // An answer without them would sign nobody in.
  if (!user?.email || !user.authentication_token) return false
  store.commit('updateCredentials', { user: await confirmedUser(user) })
  return true
}

/** Whether the service still knows the token; its news of the user are taken over. Fails without an answer. */
export async function validateToken(store: ProgramStore, email: string, token: string): Promise<boolean> {
  const user = userIn(await askAccount('checkToken', { email }, { email, token }))
  if (user?.authentication_token !== token) return false
  const confirmed = await confirmedUser(user)
  // Somebody may have signed out, or in anew, since.
  if (store.state.view.user?.authentication_token === token)
    store.commit('updateCredentials', { user: confirmed })
  return true
}

export const notify = (title: string, body: string): void =>
  platform.ipc.send('show-notification', { title, body })
