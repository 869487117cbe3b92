import { shallowReactive } from 'vue'

export type ToastKind = 'success' | 'error' | 'warning' | 'info'

export interface Toast {
  id: number
  kind: ToastKind
  text: string
  /** Milliseconds; Infinity for a toast that stays until it is closed. */
  stays: number
  /** A button that leads to where something can be done about it. */
  action?: { label: string; run(): void }
}

const LIMIT = 3
/** A long text stays until it can be read. */
const MS_PER_LETTER = 50
let lastId = 0

/** Newest first. Those past the limit wait until there is room. */
export const toasts = shallowReactive<Toast[]>([])
const waiting: Toast[] = []

/** Takes a notice back, whether it is shown or still waits. */
export function closeToast(id: number): void {
  for (const list of [toasts, waiting]) {
    const index = list.findIndex((toast) => toast.id === id)
    if (index >= 0) list.splice(index, 1)
  }
  if (toasts.length === LIMIT) return
  const urgent = waiting.findIndex(({ kind }) => kind === 'error')
  const [next] = waiting.splice(Math.max(urgent, 0), 1)
  if (next) toasts.unshift(next)
}

const isStanding = ({ stays }: Toast) => stays === Infinity

/** An error is seen at once, and so is whatever passes by itself: what stands anyway waits in its place. */
function show(toast: Toast): void {
  const gives = (shown: Toast) =>
    shown.kind !== 'error' && (toast.kind === 'error' || (isStanding(shown) && !isStanding(toast)))
  const place = toasts.findLastIndex(gives)
  if (toasts.length < LIMIT) toasts.unshift(toast)
  else if (place < 0) waiting.push(toast)
  else {
    waiting.unshift(...toasts.splice(place, 1))
    toasts.unshift(toast)
  }
}

type Listener = (kind: ToastKind, text: string) => void
const listeners = new Set<Listener>()

/** Hears every notice, also one that waits for room; the result ends that. */
export function onToast(listener: Listener): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

const raiser = (times: Partial<Record<ToastKind, number>>) => {
  /** Answers the id, by which the notice can be closed before its time. */
  const raise = (kind: ToastKind) => (text: string, options?: Partial<Pick<Toast, 'stays' | 'action'>>) => {
    const usual = Math.max(times[kind] ?? Infinity, text.length * MS_PER_LETTER)
    const stays = options?.stays ?? usual
    for (const listener of listeners) listener(kind, text)
    // One that still stands says it already.
    const same = [...toasts, ...waiting].find((toast) => toast.text === text && isStanding(toast))
    if (same) closeToast(same.id)
    const id = ++lastId
    show({ id, kind, text, stays, action: options?.action })
    return id
  }
  return { success: raise('success'), error: raise('error'), warning: raise('warning'), info: raise('info') }
}

/** Notices of the shell and the stores. Their warnings stay until they are closed. */
export const toast = raiser({ success: 2000, error: 2000, info: 2000 })

/** Notices of views. */
export const viewToast = raiser({ success: 2000, error: 3000, warning: 4000, info: 3000 })
