import { shallowReactive } from 'vue'

export type ToastKind = 'success' | 'error' | 'warning' | 'info'

export interface Toast {
  id: number
  kind: ToastKind
  text: string
  /** Milliseconds; Infinity for a toast that stays until it is closed. */
  stays: number
}

const LIMIT = 3
/** A long text stays until it can be read. */
const MS_PER_LETTER = 50
let lastId = 0

/** Newest first. Those past the limit wait until there is room. */
export const toasts = shallowReactive<Toast[]>([])
const waiting: Toast[] = []

export function closeToast(id: number): void {
  const index = toasts.findIndex((toast) => toast.id === id)
  if (index < 0) return
  toasts.splice(index, 1)
  const urgent = waiting.findIndex(({ kind }) => kind === 'error')
  const [next] = waiting.splice(Math.max(urgent, 0), 1)
  if (next) toasts.unshift(next)
}

/** An error is seen at once: the oldest notice of another kind waits in its place. */
function show(toast: Toast): void {
  const last = toasts.findLastIndex(({ kind }) => kind !== 'error')
  if (toasts.length < LIMIT) toasts.unshift(toast)
  else if (toast.kind !== 'error' || last < 0) waiting.push(toast)
  else {
    waiting.unshift(...toasts.splice(last, 1))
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
  const raise = (kind: ToastKind) => (text: string, options?: { stays?: number }) => {
    const usual = Math.max(times[kind] ?? Infinity, text.length * MS_PER_LETTER)
    const id = ++lastId
    show({ id, kind, text, stays: options?.stays ?? usual })
    for (const listener of listeners) listener(kind, text)
    return id
  }
  return { success: raise('success'), error: raise('error'), warning: raise('warning'), info: raise('info') }
}

/** Notices of the shell and the stores. Their warnings stay until they are closed. */
export const toast = raiser({ success: 2000, error: 2000, info: 2000 })

/** Notices of views. */
export const viewToast = raiser({ success: 2000, error: 3000, warning: 4000, info: 3000 })
