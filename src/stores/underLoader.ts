import type { ProgramStore } from '.'

/** A page that is not on screen gets no frames. */
const FRAME_AT_MOST_MS = 100

function nextFrame(): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, FRAME_AT_MOST_MS)
    if (typeof requestAnimationFrame === 'undefined') return
    requestAnimationFrame(() => {
      clearTimeout(timer)
      resolve()
    })
  })
}

/** After the second frame, what the page was to show is painted. */
async function painted(): Promise<void> {
  await nextFrame()
  await nextFrame()
}

/** Runs long work under the loader, which is on screen before the work holds up the page. */
export async function underLoader<T>(store: ProgramStore, text: string, work: () => Promise<T>): Promise<T> {
  store.commit('setLoaderText', text)
  store.commit('showLoader')
  try {
    await painted()
    return await work()
  } finally {
    store.commit('hideLoader')
  }
}
