import { memberOf, type FamilyChannels, type FeatureRequests } from '@/api/channels'
import type { SyncReply } from '@/api/platformAPI'
import type { IpcMain, WebContents } from '@/runtime/runtime'
import { reasonOf } from '@/utils/data/reasonOf'

/** How the core answers a family of the bridge: each member, after the page that asks. */
export type Handlers<Family> = {
  [K in keyof Family]: Family[K] extends (...args: infer Args) => infer Answer
    ? (page: WebContents, ...args: Args) => Awaited<Answer> | Promise<Awaited<Answer>>
    : never
}

type Handler = (page: WebContents, ...args: unknown[]) => unknown

const handlersOf = <Family>(channels: FamilyChannels<Family>, handlers: Handlers<Family>) =>
  Object.values(channels).map((channel) => [channel, handlers[memberOf<Family>(channel)] as Handler] as const)

/** Answers every channel of a family by the handler of its member. */
export function handleRequests<Family>(
  ipcMain: IpcMain,
  channels: FamilyChannels<Family>,
  handlers: Handlers<Family>,
): void {
  for (const [channel, handler] of handlersOf(channels, handlers))
    ipcMain.handle(channel, (event, ...args) => handler(event.sender, ...args))
}

/** Answers a request of a single feature. What fails reaches the page as a rejection. */
export function answerRequest<K extends keyof FeatureRequests>(
  ipcMain: IpcMain,
  channel: K,
  answer: (
    ...args: Parameters<FeatureRequests[K]>
  ) => ReturnType<FeatureRequests[K]> | Promise<ReturnType<FeatureRequests[K]>>,
): void {
  ipcMain.handle(channel, (_, ...args) => answer(...(args as Parameters<FeatureRequests[K]>)))
}

/** A page that waits gets an answer whatever happens. */
async function syncReply(operation: () => unknown): Promise<SyncReply> {
  try {
    return { ok: true, value: await operation() }
  } catch (error) {
    return { ok: false, error: reasonOf(error) }
  }
}

/** The same for requests that block the page. */
export function answerBlocking<Family>(
  ipcMain: IpcMain,
  channels: FamilyChannels<Family>,
  handlers: Handlers<Family>,
): void {
  for (const [channel, handler] of handlersOf(channels, handlers))
    ipcMain.on(channel, async (event, ...args) => {
      event.returnValue = await syncReply(() => handler(event.sender, ...args))
    })
}
