/*
 * Sends a sealed safety plan over IPC and turns the answer into route metadata, a dialog or a
 * toast. A missing token or a rejected call gets the same shape as a failure from the other side,
 * so the upload has one path for all of them.
 */
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { SafetyPlanPublication } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { toast } from '@/toasts'
import type { PublishAnswer, PublishRequest } from '@/types/safetyPlanPublication'

const WARNING_STAYS_MS = 12_000

async function send(store: ProgramStore, request: PublishRequest): Promise<PublishAnswer> {
  const { email = '', authentication_token: token } = store.state.view.user ?? {}
  if (!token) return { failure: { code: 'unauthorized', message: 'Sign in again before publishing.' } }
  try {
    // The `await` has to stay: without it a rejected call would leave the function before `catch`
    // could turn it into an answer.
    return await platform.ipc.invoke('safety-plan:publish', request, { email, token })
  } catch {
    return { failure: { code: 'network', message: 'The program did not answer. Try again.' } }
  }
}

/** Puts the sealed plan on the web and tells how that went; true when it is there and recorded. */
export async function uploadSafetyPlanBundle(
  store: ProgramStore,
  { sealed, eventCode }: Omit<PublishRequest, 'title'>,
): Promise<boolean> {
  const { roadbook: state } = store.state
  const route = state.roadbook
  // Taken before the wait, so the record holds the name the plan was sent under;
  // `publishSafetyPlan` later compares it with the route's name before offering the ID again.
  const title = route.name ?? ''
  /** Another roadbook may have been opened meanwhile. */
  const keep = (published: SafetyPlanPublication) => {
    const safetyPlanWeb = { ...published, title }
    if (state.roadbook === route) store.commit('updateRoadbookMetadata', { safetyPlanWeb })
  }
  const answer = await send(store, { eventCode, sealed, title })
  if ('published' in answer) {
    const { published } = answer
    keep(published)
    store.commit('openSafetyPublishedModal', { url: published.url, eventCode: published.eventCode })
    return true
  }
  const { code, status, message, url } = answer.failure
  // Without the message, which may hold the link that opens the plan.
  console.error('[safety publish] upload failed', code, status ?? 'no status')
  // Here the plan is online, so its address is recorded although the result is still false.
  if (code === 'not-registered' && url) {
    keep({ eventCode, url })
    const stays = WARNING_STAYS_MS
    toast.warning(`${t('Safety Plan Online But Not Registered')}: ${message}`, { stays })
  } else toast.error(`${t('Safety Plan Not Published')}: ${message}`)
  return false
}
