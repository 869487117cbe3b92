/*
 * Puts requests to the account service at two levels: `askAccount` looks a question up in a fixed
 * table and turns the outcome into a plain object, while `askServer` takes a whole address and
 * throws on failure. Both go through `askPrivately`, which gives `requestBytes` the rule for where
 * a request may go. Servers and key are read from `settings` at each call, so a changed setting
 * holds from the next request on.
 */
import { settings, type Settings } from '@/configs/settings'
import { plainAddress, requestBytes, RequestFailure, type RequestOptions } from '@/utils/network/request'
import type { AccountAnswer, AccountQuestion, AccountSignature } from '@/types/account'

interface Endpoint {
  server: keyof Settings & ('VL_API_SERVER' | 'VL_FUNCTIONS_SERVER')
  path: string
  timeLimitMs?: number
}

const ENDPOINTS: Record<AccountQuestion, Endpoint> = {
  signIn: { server: 'VL_API_SERVER', path: '/api/v2/auth/sign_in' },
  checkToken: { server: 'VL_API_SERVER', path: '/api/v2/auth/get_config', timeLimitMs: 10_000 },
  findArchive: { server: 'VL_FUNCTIONS_SERVER', path: '/getUserRoadbookZipFileUrl' },
  signUp: { server: 'VL_API_SERVER', path: '/api/v2/auth/sign_up' },
  resetPassword: { server: 'VL_FUNCTIONS_SERVER', path: '/reset_password' },
  resendActivation: { server: 'VL_API_SERVER', path: '/api/v2/auth/resend_activation_email' },
}

const TIME_LIMIT_MS = 60_000

const LOOPBACK = /^(localhost|127(\.\d+){3}|\[::1\])$/

const isPrivate = ({ protocol, hostname }: URL): boolean =>
  protocol === 'https:' || (protocol === 'http:' && LOOPBACK.test(hostname))

/** Passwords and tokens leave this machine encrypted, or not at all. */
export async function askPrivately(
  address: string | URL,
  question?: Omit<RequestOptions, 'mayGoTo'>,
): ReturnType<typeof requestBytes> {
  // A path without a server before it, such as `/reset_password`, is no URL by itself and fails
  // here, before a request is made.
  if (!URL.canParse(address)) throw new RequestFailure(plainAddress(address), 'no server is set')
  return requestBytes(address, { ...question, mayGoTo: isPrivate })
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

interface Request {
  /** Sent as JSON; without one the request is a GET. */
  body?: unknown
  signature?: AccountSignature
  timeLimitMs?: number
}

/** The answer to one request, which is never repeated. Fails with a `RequestFailure`. */
export async function askServer(
  address: string,
  { body, signature, timeLimitMs = TIME_LIMIT_MS }: Request,
): Promise<unknown> {
  // A body of `undefined` makes a GET, while `null` still counts as a body and is posted. The
  // signature is spread last, so its headers win over those of the same name.
  const answer = await askPrivately(address, {
    method: body === undefined ? 'GET' : 'POST',
    headers: { 'Content-Type': 'application/json', 'x-api-key': settings.VL_API_KEY, ...signature },
    ...(body !== undefined && { body: JSON.stringify(body) }),
    timeLimitMs,
  })
  return parsed(new TextDecoder().decode(answer))
}

/** Answers a page's question, if it is one of those that a page may ask. */
export async function askAccount(
  question: AccountQuestion,
  body: unknown,
  signature?: AccountSignature,
): Promise<AccountAnswer> {
  // The type binds only the compiler, and the name may come from a page. `hasOwn` also refuses
  // inherited names such as `constructor`.
  if (!Object.hasOwn(ENDPOINTS, question)) throw new Error('Unknown question to the account service')
  const { server, path, timeLimitMs } = ENDPOINTS[question]
  try {
    // A missing body becomes `{}`, so questions from the table are always posted.
    return { body: await askServer(settings[server] + path, { body: body ?? {}, signature, timeLimitMs }) }
  } catch (error) {
    return { failure: error instanceof RequestFailure ? (error.status ?? 0) : 0 }
  }
}
