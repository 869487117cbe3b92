import { networkInterfaces } from 'node:os'
import { settings } from '@/configs/settings'
import type { AccountSignature } from '@/types/account'
import type { PublishAnswer, PublishRequest } from '@/types/safetyPlanPublication'
import { ask, plainAddress, RequestFailure, type Question } from '@/utils/network/ask'
import { publishSafetyPlan, SafetyPublishError } from '@/utils/safetyPlan/publication/publishSafetyPlan'
import { isPrivate } from '../account/accountServer'
import type { Core } from '../core'

async function askPrivately(address: string | URL, question?: Question) {
  if (!URL.canParse(address)) throw new RequestFailure(plainAddress(address), 'no server is set')
  if (!isPrivate(new URL(address))) throw new RequestFailure(plainAddress(address), 'no secure address')
  return ask(address, question)
}

const isOffline = () =>
  Object.values(networkInterfaces()).every((addresses) => addresses?.every(({ internal }) => internal))

async function publish(request: PublishRequest, { email, token }: AccountSignature): Promise<PublishAnswer> {
  const { VL_API_SERVER: server, VL_API_KEY: apiKey } = settings
  const transport = { ask: askPrivately, isOffline: isOffline() }
  try {
    return { published: await publishSafetyPlan({ server, apiKey, email, token }, request, transport) }
  } catch (error) {
    if (!(error instanceof SafetyPublishError)) throw error
    const { code, message, status, url } = error
    return { failure: { code, message, status, url } }
  }
}

/** Publishes safety plans for the pages, which reach neither the service nor its storage. */
export function registerSafetyPlanPublication({ runtime }: Core): void {
  runtime.ipcMain.handle('safety-plan:publish', (_, request, signature) =>
    publish(request as PublishRequest, signature as AccountSignature),
  )
}
