import { emitter, type PageEvents } from '@/emitter'

/** The longest wait for the map to settle, in milliseconds. */
export const MAP_IDLE_TIMEOUT_MS = 20_000

type Figures = { before: number; after: number }

/** The first answer to a question that a dialog of the page answers. There is no time limit. */
function ask<K extends keyof PageEvents>(result: K, request: () => void): Promise<PageEvents[K]> {
  return new Promise((resolve) => {
    const answered = (...answer: PageEvents[K]) => {
      emitter.off(result, answered)
      resolve(answer)
    }
    // Delivery is immediate: whoever asks first and listens then would miss the answer.
    emitter.on(result, answered)
    request()
  })
}

export async function requestEtMarkerConfirm(mode: 'delete' | 'demote'): Promise<boolean> {
  const [goAhead] = await ask('et-marker-warning-result', () =>
    emitter.emit('show-et-marker-warning', { mode }),
  )
  return Boolean(goAhead)
}

export async function requestReverseTrackConfirm(): Promise<boolean> {
  const [goAhead] = await ask('reverse-track-warning-result', () =>
    emitter.emit('show-reverse-track-warning'),
  )
  return Boolean(goAhead)
}

export async function requestRemoveTrackPointsConfirm(preview?: Figures): Promise<boolean> {
  const [goAhead] = await ask('remove-track-points-warning-result', () =>
    emitter.emit('show-remove-track-points-warning', preview),
  )
  return Boolean(goAhead)
}

/** Offers to thin a dense track; `count` is its hidden points now, `after` those that would stay. */
export async function requestTrackPointCleanupOnOpen(
  count: number,
  after?: number,
): Promise<{ confirmed: boolean; dontAskAgain: boolean }> {
  const [answer] = await ask('high-track-point-count-result', () =>
    emitter.emit('show-high-track-point-count', after === undefined ? count : { count, after }),
  )
  return { confirmed: Boolean(answer?.confirmed), dontAskAgain: Boolean(answer?.dontAskAgain) }
}

/**
 * Ends when the map has settled, or when the limit has passed: the caller goes on either way. A page
 * without a map has nothing to wait for.
 */
export function waitForMapIdle(limit = MAP_IDLE_TIMEOUT_MS): Promise<void> {
  if (!emitter.isHeard('await-map-idle')) return Promise.resolve()
  return new Promise((resolve) => {
    const settled = () => {
      clearTimeout(timer)
      emitter.off('map-idle', settled)
      resolve()
    }
    const timer = setTimeout(settled, limit)
    emitter.on('map-idle', settled)
    emitter.emit('await-map-idle')
  })
}
