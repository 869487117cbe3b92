export type EventParameters = Record<string, unknown>

type Tag = (command: 'event', name: string, parameters?: EventParameters) => void

const FLUSH_MS = 500
const MAX_FLUSH_ATTEMPTS = 60

const pending: [name: string, parameters?: EventParameters][] = []
let timer: ReturnType<typeof setInterval> | undefined
/** Over the life of the page: where no tag came in half a minute, none will. */
let flushAttempts = 0

const findTag = (): Tag | undefined => {
  const { gtag } = globalThis as { gtag?: unknown }
  return typeof gtag === 'function' ? (gtag as Tag) : undefined
}

function send(tag: Tag, name: string, parameters?: EventParameters): void {
  try {
    tag('event', name, parameters)
  } catch {
    // Counting must never get in the way of what is counted.
  }
}

function flush(): void {
  const tag = findTag()
  if (tag) for (const [name, parameters] of pending.splice(0)) send(tag, name, parameters)
  else if (++flushAttempts >= MAX_FLUSH_ATTEMPTS) pending.length = 0
  if (pending.length) return
  clearInterval(timer)
  timer = undefined
}

/** Counts a use of the program. Events wait for the page's analytics tag, which loads late or never. */
export function track(name: string, parameters?: EventParameters): void {
  const tag = findTag()
  if (tag) return send(tag, name, parameters)
  pending.push([name, parameters])
  timer ??= setInterval(flush, FLUSH_MS)
}

/** Notes a failure that nobody else reports. */
export function captureMessage(message: string): void {
  console.error(message)
}
