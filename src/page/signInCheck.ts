import { isBuilt } from '@/configs/features'
import { settings } from '@/configs/settings'
import type { ProgramStore } from '@/stores'
import { restoreToken } from '@/stores/view/account'

const CHECK_AFTER_MS = 300

/** Asks the account server whether a user's token still holds; rejects when it cannot be reached. */
export type ValidateToken = (email: string, token: string) => Promise<boolean>

/** Offers the sign-in where nobody is signed in, or no longer. Without an account server it stays away. */
export function checkSignIn(store: ProgramStore, validateToken?: ValidateToken): void {
  if (!settings.VL_API_SERVER || !isBuilt.account) return
  setTimeout(async () => {
    const { view } = store.state
    await restoreToken(view)
    const { email, authentication_token } = view.user ?? {}
    // Nobody has asked for the sign-in: it waits until what else greets the user is closed.
    const offerSignIn = () => void (view.showLogin = true)
    if (!email || !authentication_token) return offerSignIn()
    try {
      if (validateToken && !(await validateToken(email, authentication_token))) offerSignIn()
    } catch (error) {
      console.warn(
        '[login] Token validation failed (network error), using cached credentials:',
        error instanceof Error ? error.message : error,
      )
    }
  }, CHECK_AFTER_MS)
}
