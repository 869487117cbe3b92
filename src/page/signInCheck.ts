import { validateToken } from '@/components/account/signIn'
import { t } from '@/configs/i18nPage'
import { settings } from '@/configs/settings'
import type { ProgramStore } from '@/stores'
import { restoreToken } from '@/stores/view/account'
import { closeToast, toast } from '@/toasts'
import { reasonOf } from '@/utils/data/reasonOf'
import { onCoreMessage } from './coreMessages'

const CHECK_AFTER_MS = 300

/** Whether the account service still knows the user. An unreachable one changes nothing. */
async function isSignedIn(store: ProgramStore): Promise<boolean> {
  const { view } = store.state
  await restoreToken(view)
  const { email, authentication_token } = view.user ?? {}
  if (!email || !authentication_token) return false
  try {
    const isValid = await validateToken(store, email, authentication_token)
    if (!isValid) console.log('[login] Token rejected by server, showing login')
    return isValid
  } catch (error) {
    console.warn(
      '[login] Token validation failed (network error), using cached credentials:',
      reasonOf(error),
    )
    return true
  }
}

/** Leads to the sign-in whoever works on, taking himself for signed in. */
function tellRefusal(store: ProgramStore): void {
  const { user } = store.state.view
  if (!user) return
  const text = user.emailUnverified
    ? `${t('Pending activation')} ${user.email}`
    : t('You are no longer signed in.')
  const notice = toast.warning(text, {
    action: { label: t('Login'), run: () => store.commit('showLogin') },
  })
  store.watch(
    ({ view }) => view.user,
    () => closeToast(notice),
    { once: true },
  )
}

/** Offers the sign-in where nobody is signed in, or no longer. Without an account server it stays away. */
export function checkSignIn(store: ProgramStore): void {
  if (!settings.VL_API_SERVER) return
  onCoreMessage('check-sign-in', async () => {
    if (!(await isSignedIn(store))) store.commit('showLogin')
  })
  let isAtWork = false
  const notice = () => void (isAtWork = true)
  for (const event of ['pointerdown', 'keydown'])
    addEventListener(event, notice, { once: true, capture: true })
  setTimeout(async () => {
    if (await isSignedIn(store)) return
    // Nobody has asked for the sign-in: it waits until what else greets the user is closed, and never
    // covers what the user has begun.
    if (isAtWork) tellRefusal(store)
    else store.state.view.showLogin = true
  }, CHECK_AFTER_MS)
}
