import { randomBytes, timingSafeEqual } from 'node:crypto'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import { WebSocketServer, type WebSocket } from 'ws'

const HOST = 'velmora.localhost'
/** The same on every start, whatever the port, so that what a page stores lasts. */
export const ORIGIN = `http://${HOST}`

const COOKIE = 'velmora'
/** The header in which another launch shows that it can read this one's lock. */
export const LAUNCH_KEY = 'x-velmora-launch'

/** Where a new window starts: its request waits to be led to the window's page. */
export interface Opening {
  address: string
  lead(page: string): void
}

export interface ServerHandlers {
  /** A document or one of its files. */
  servePage(path: string): Promise<Response>
  /** Answers a page that waits. */
  answerSync(pageKey: string, frame: Uint8Array): Promise<Uint8Array>
  /** False when no page has this key. */
  connectPage(pageKey: string, socket: WebSocket): boolean
  /** Another launch on the same profile; false when it has to run by itself. */
  takeLaunch(launch: unknown): boolean
}

/** Takes as long for a wrong guess as for a right one. */
function isSame(given: string | string[] | undefined, expected: string): boolean {
  const [one, other] = [Buffer.from(String(given)), Buffer.from(expected)]
  return one.length === other.length && timingSafeEqual(one, other)
}

/**
 * Carries the pages and their messages. It listens on this machine only and hangs up on whoever does
 * not carry this start's token, so no other page, program or user gets a word out of it.
 */
export class LoopbackServer {
  readonly token = randomBytes(32).toString('hex')
  /** No page knows it. */
  readonly launchKey = randomBytes(32).toString('hex')
  private readonly http = createServer((request, response) => void this.serve(request, response))
  private readonly sockets = new WebSocketServer({ noServer: true, maxPayload: 2 ** 31 - 1 })
  private readonly openings = new Map<string, Promise<string>>()

  constructor(private readonly handlers: ServerHandlers) {
    this.http.on('upgrade', (request, socket, head) => this.upgrade(request, socket, head))
  }

  async listen(): Promise<void> {
    await new Promise<void>((resolve, reject) => {
      this.http.once('error', reject).listen(0, '127.0.0.1', resolve)
    })
  }

  get port(): number {
    return (this.http.address() as AddressInfo).port
  }

  get cookie(): { name: string; value: string; url: string; httpOnly: true; sameSite: 'Strict' } {
    return { name: COOKIE, value: this.token, url: ORIGIN, httpOnly: true, sameSite: 'Strict' }
  }

  /** A new window has no token yet, and its address can be read by others: it tells nothing but the page's. */
  createOpening(): Opening {
    const key = randomBytes(16).toString('hex')
    let lead = (_page: string) => {}
    this.openings.set(key, new Promise((resolve) => (lead = resolve)))
    return { address: `${ORIGIN}/open/${key}`, lead }
  }

  private isTrusted({ headers }: IncomingMessage): boolean {
    const given = headers.cookie?.split('; ').find((cookie) => cookie.startsWith(`${COOKIE}=`))
    return (
      headers.host === HOST &&
      (headers.origin === undefined || headers.origin === ORIGIN) &&
      isSame(given, `${COOKIE}=${this.token}`)
    )
  }

  private async serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const [, first = '', key = ''] = (request.url ?? '').split('/')
    const opening = request.headers.host === HOST && first === 'open' && this.openings.get(key)
    if (opening) {
      response.writeHead(303, { Location: await opening }).end()
      return
    }
    if (!this.isTrusted(request)) {
      request.socket.destroy()
      return
    }
    try {
      if (request.method === 'GET') await this.sendPage(request.url ?? '/', response)
      else if (first === 'sync') response.end(await this.handlers.answerSync(key, await buffer(request)))
      else if (first === 'launch' && (await this.takeLaunch(request))) response.end()
      else request.socket.destroy()
    } catch (error) {
      console.error('[server] request failed:', error)
      request.socket.destroy()
    }
  }

  private async takeLaunch(request: IncomingMessage): Promise<boolean> {
    if (!isSame(request.headers[LAUNCH_KEY], this.launchKey)) return false
    return this.handlers.takeLaunch(JSON.parse((await buffer(request)).toString()))
  }

  private async sendPage(path: string, response: ServerResponse): Promise<void> {
    const answer = await this.handlers.servePage(path)
    const { 'content-security-policy': policy, ...headers } = Object.fromEntries(answer.headers)
    response.writeHead(answer.status, {
      ...headers,
      'X-Content-Type-Options': 'nosniff',
      'Content-Security-Policy': policy ? `frame-ancestors 'self'; ${policy}` : "frame-ancestors 'self'",
    })
    response.end(Buffer.from(await answer.arrayBuffer()))
  }

  private upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const [, first, key = ''] = (request.url ?? '').split('/')
    if (!this.isTrusted(request) || first !== 'pages') return void socket.destroy()
    this.sockets.handleUpgrade(request, socket, head, (webSocket) => {
      if (!this.handlers.connectPage(key, webSocket)) webSocket.terminate()
    })
  }
}
