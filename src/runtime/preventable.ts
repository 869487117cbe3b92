import type { Preventable } from './runtime'

/** A notice for listeners that remembers whether one of them has turned it down. */
export function preventable(): Preventable & { prevented: boolean } {
  const event = { prevented: false, preventDefault: () => void (event.prevented = true) }
  return event
}
