import { settings } from '@/configs/settings'
import type { ProgramStore } from '@/stores'
import { restoreToken } from '@/stores/view/account'

const CHECK_AFTER_MS = 300

/** Asks the account server whether a user's token still holds; rejects when it cannot be reached. */
export type ValidateToken = (email: string, token: string) => Promise<boolean>

/** Offers the sign-in where nobody is signed in, or no longer. Without an account server it stays away. */
export function checkSignIn(store: ProgramStore, validateToken?: ValidateToken): void {
  if (!settings.VL_API_SERVER) return
  setTimeout(async () => {
    const { view } = store.state
    await restoreToken(view)
    const { email, authentication_token } = view.user ?? {}
    if (!email || !authentication_token) return store.commit('showLogin')
    try {
      if (validateToken && !(await validateToken(email, authentication_token))) store.commit('showLogin')
    } catch (error) {
      console.warn(
        '[login] Token validation failed (network error), using cached credentials:',
        error instanceof Error ? error.message : error,
      )
    }
  }, CHECK_AFTER_MS)
}
