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
}

/** The body that a server answers with. Fails with a `RequestFailure` for everything but a whole, good answer. */
export async function requestBytes(
  address: string | URL,
  { timeLimitMs = 15_000, ...request }: RequestOptions = {},
): Promise<Uint8Array<ArrayBuffer>> {
  const plain = plainAddress(address)
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), timeLimitMs)
  try {
    const response = await fetch(address, { ...request, signal: abort.signal })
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
