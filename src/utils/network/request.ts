/** No whole answer, or one that reports a failure. Safe to log: it names no query, where keys stand. */
export class RequestFailure extends Error {
  override readonly name = 'RequestFailure'

  constructor(
    address: string,
    readonly reason: string,
    /** Undefined where there was no answer. */
    readonly status?: number,
    /** What the server wrote about it. */
    readonly text = '',
  ) {
    super(`${address}: ${reason}`)
  }
}

/** An address without its query and without a name and password in it. */
export const plainAddress = (address: string | URL): string =>
  String(address)
    .replace(/[?#].*$/s, '')
    .replace(/\/\/[^/]*@/, '//')

export interface RequestOptions {
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  headers?: Record<string, string>
  /** A large one as a blob: it is then sent in pieces, and may take its time. */
  body?: string | Uint8Array<ArrayBuffer> | Blob
  /** For the whole answer, its body included. */
  timeLimitMs?: number
  /** Asked before each address that the server leads on to. A page cannot tell these: it is for the core. */
  mayGoTo?(address: URL): boolean
}

const MOST_REDIRECTS = 10

/** Follows redirects as `fetch` does, but only to addresses that are allowed. */
async function fetchWithin(
  address: string | URL,
  request: RequestInit,
  mayGoTo: (address: URL) => boolean,
): Promise<Response> {
  let next = { address: new URL(address), request }
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects++) {
    if (!mayGoTo(next.address)) throw new RequestFailure(plainAddress(next.address), 'no secure address')
    const response = await fetch(next.address, { ...next.request, redirect: 'manual' })
    const { status, headers } = response
    const target = [301, 302, 303, 307, 308].includes(status) && headers.get('location')
    if (!target) return response
    await response.body?.cancel()
    const repeats = status > 303 || next.request.method === 'GET'
    next = {
      address: new URL(target, next.address),
      request: repeats ? next.request : { ...next.request, method: 'GET', body: undefined },
    }
  }
  throw new RequestFailure(plainAddress(address), 'too many redirects')
}

/** The body that a server answers with. Fails with a `RequestFailure` for everything but a whole, good answer. */
export async function requestBytes(
  address: string | URL,
  { timeLimitMs = 15_000, mayGoTo, ...options }: RequestOptions = {},
): Promise<Uint8Array<ArrayBuffer>> {
  const plain = plainAddress(address)
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), timeLimitMs)
  try {
    const request = { ...options, signal: abort.signal }
    const response = await (mayGoTo ? fetchWithin(address, request, mayGoTo) : fetch(address, request))
    const body = new Uint8Array(await response.arrayBuffer())
    if (response.ok) return body
    const reason = `${response.status} ${response.statusText}`.trim()
    throw new RequestFailure(plain, reason, response.status, new TextDecoder().decode(body))
  } catch (error) {
    if (error instanceof RequestFailure) throw error
    // What fetch itself reports may quote the whole address.
    throw new RequestFailure(plain, abort.signal.aborted ? `no answer in ${timeLimitMs} ms` : 'no connection')
  } finally {
    clearTimeout(timer)
  }
}

/** The same for an answer in JSON. */
export async function requestJson(address: string | URL, question?: RequestOptions): Promise<unknown> {
  const text = new TextDecoder().decode(await requestBytes(address, question))
  try {
    return JSON.parse(text)
  } catch {
    throw new RequestFailure(plainAddress(address), 'the answer is no JSON', undefined, text)
  }
}
