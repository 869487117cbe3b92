/*
 * Keeps the signed-in user in the view state and the token in the system's credential storage.
 * Signing in and out change the state at once and start the storage's work without waiting for it.
 * restoreToken goes the other way and puts the stored token back into the user. The remaining
 * mutations switch the panes for signing in and for downloading roadbooks.
 */
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { secretOf, TOKEN_SECRET, tokenFor } from '@/configs/signInSecret'
import { toast } from '@/toasts'
import type { MutationTree } from '../store'
import { writeStateFile } from './persistence'
import type { AccountMutations, ViewState } from './types'

/** Gives the signed-in user the token that the system's credential storage keeps. */
export async function restoreToken(state: ViewState): Promise<void> {
  if (!state.user) return
  // Another window may have signed the user in anew since.
  const secret = await platform.credentials.get(TOKEN_SECRET).catch(() => null)
  // The user is read again after the wait: a logout meanwhile leaves undefined here, and then
  // nothing is written.
  const token = state.user && tokenFor(state.user.email, secret)
  // An equal token leaves the user object in place, so nothing that watches it runs for no reason.
  if (token && token !== state.user?.authentication_token)
    state.user = { ...state.user!, authentication_token: token }
}

const tokenFailed = (error: unknown) =>
  console.warn('The credential storage did not take the sign-in:', error instanceof Error ? error.name : '')

export const accountMutations: MutationTree<ViewState, AccountMutations> = {
  showLogin: (state) => void (state.showLogin = true),
  hideLogin(state) {
    state.loaderVisible = false
    state.showLogin = false
  },
  toggleShowResetPassword: (state) => void (state.showResetPassword = !state.showResetPassword),
  toggleShowCreateAccount: (state) => void (state.showCreateAccount = !state.showCreateAccount),
  showDownloadRoadbooksPane: (state) => void (state.showDownloadRoadbooksPane = true),
  hideDownloadPane(state) {
    state.loaderVisible = false
    state.seenMyRoadbooksHelp = true
    state.showDownloadRoadbooksPane = false
  },

  updateCredentials(state, { user }) {
    // Must be compared before the user is replaced, or the two tokens would be equal and the
    // warning below would never come.
    const isNew = user.authentication_token !== state.user?.authentication_token
    state.user = user
    // The other windows learn of the user with this write and then ask for the token.
    void platform.credentials
      .set(TOKEN_SECRET, secretOf(user))
      .then((isKept) => {
        // An update that brings the same token does not repeat the warning.
        if (!isKept && isNew)
          toast.warning(
            t('This computer does not keep your sign-in: please sign in again at the next start.'),
          )
      })
      .catch(tokenFailed)
      .finally(() => writeStateFile(state))
  },
  logout(state) {
    state.user = undefined
    void platform.credentials.delete(TOKEN_SECRET).catch(tokenFailed)
    writeStateFile(state)
    toast.info(t('Logged Out Successfully'))
  },
  rerenderMenu: (_, recentFiles) => platform.ipc.send('rerender-menu', [...recentFiles]),
}
