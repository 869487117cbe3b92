import { settings } from '@/configs/settings'

const EVENT_CODE_MIN = 10
const EVENT_CODE_MAX = 32
const EVENT_CODE_RE = /^[A-Za-z0-9._-]+$/

const EVENT_ID_PREFIX_MAX = 12
const EVENT_ID_TAIL_LENGTH = 8
/** Without what is mistaken for another when it is read out or copied by hand. */
const EVENT_ID_ALPHABET = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'

/**
 * The event's ID is also the password of its plan. Everywhere but on screen it is written like this.
 */
export const normalizeEventCode = (code: string | undefined): string => (code ?? '').trim().toLowerCase()

/** What is wrong with an ID; an empty text when nothing is. */
export function eventCodeProblem(code: string | undefined): string {
  const normalized = normalizeEventCode(code)
  if (normalized.length < EVENT_CODE_MIN) return 'The event ID needs at least 10 characters.'
  if (normalized.length > EVENT_CODE_MAX) return 'The event ID can be at most 32 characters.'
  if (!EVENT_CODE_RE.test(normalized))
    return 'The event ID can only use letters, digits, dots, dashes and underscores.'
  return ''
}

const eventIdPrefixFrom = (name: string | undefined): string =>
  (name ?? '')
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, EVENT_ID_PREFIX_MAX) || 'RALLY'

const randomBytes = (count: number): Uint8Array => crypto.getRandomValues(new Uint8Array(count))

/** A new ID that tells the event and that nobody can guess. */
export function generateEventId(name: string | undefined, random = randomBytes): string {
  const tail = Array.from(
    random(EVENT_ID_TAIL_LENGTH),
    (byte) => EVENT_ID_ALPHABET[byte % EVENT_ID_ALPHABET.length],
  )
  return `${eventIdPrefixFrom(name)}-${tail.join('')}`
}

/** The link that the crew opens. What follows the "#" reaches no server. */
export const viewerUrlFor = (code: string): string =>
  `${settings.VL_SAFETY_PLAN_VIEWER}#${normalizeEventCode(code)}`
