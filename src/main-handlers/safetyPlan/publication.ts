/*
 * Takes a page's request to publish a safety plan, adds the settings' server and key to the email
 * and token of the account signature, and answers with either the published result or a failure.
 */
import { networkInterfaces } from 'node:os'
import { settings } from '@/configs/settings'
import type { AccountSignature } from '@/types/account'
import type { PublishAnswer, PublishRequest } from '@/types/safetyPlanPublication'
import { publishSafetyPlan, SafetyPublishError } from '@/utils/safetyPlan/publication/publishSafetyPlan'
import { askPrivately } from '../account/accountServer'
import { answerRequest } from '../bridge/requests'
import type { Core } from '../core'

/**
 * No interface at all counts as offline, since `every` holds for an empty list; one external
 * address is enough to count as online.
 */
const isOffline = () =>
  Object.values(networkInterfaces()).every((addresses) => addresses?.every(({ internal }) => internal))

async function publish(request: PublishRequest, { email, token }: AccountSignature): Promise<PublishAnswer> {
  const { VL_API_SERVER: server, VL_API_KEY: apiKey } = settings
  const transport = { request: askPrivately, isOffline: isOffline() }
  try {
    return { published: await publishSafetyPlan({ server, apiKey, email, token }, request, transport) }
  } catch (error) {
    // Only the publisher's own errors become an answer, copied field by field into a plain object;
    // others reject the request.
    if (!(error instanceof SafetyPublishError)) throw error
    const { code, message, status, url } = error
    return { failure: { code, message, status, url } }
  }
}

/** Publishes safety plans for the pages, which reach neither the service nor its storage. */
export function registerSafetyPlanPublication({ runtime }: Core): void {
  answerRequest(runtime.ipcMain, 'safety-plan:publish', publish)
}
