import type { BridgePort } from '@/api/bridge'
import { Connection, type Receiver } from '../wire/connection'
import { isDesktopChannel } from '../wire/desktop'
import { decodeFrame, encodeFrame } from '../wire/frame'
import type { Frame } from '../wire/packing'
import { pagePacking } from './pagePacking'

const RETRY_MS = 250

/**
 * Opens the page's link to the host, and opens it again where it breaks, as happens when a computer
 * sleeps: without it nothing could be saved. What is sent while there is none waits in order.
 */
export function connect(key: string, receiver: Receiver, onLoss: () => void): Connection {
  const waiting: Frame[] = []
  let socket: WebSocket
  const connection = new Connection(
    (frame) => (socket.readyState === WebSocket.OPEN ? socket.send(frame) : waiting.push(frame)),
    pagePacking,
    receiver,
  )
  const open = () => {
    let wasOpen = false
    socket = new WebSocket(`ws://${location.host}/pages/${key}`)
    socket.binaryType = 'arraybuffer'
    socket.onopen = () => {
      wasOpen = true
      waiting.splice(0).forEach((frame) => socket.send(frame))
    }
    socket.onmessage = ({ data }) => connection.accept(new Uint8Array(data as ArrayBuffer))
    socket.onclose = () => {
      setTimeout(open, RETRY_MS)
      if (!wasOpen) return
      connection.close()
      onLoss()
    }
  }
  open()
  return connection
}

/** Blocks the page until the core has answered. */
function askAndWait(key: string, channel: string, args: unknown[]): unknown {
  const request = new XMLHttpRequest()
  request.open('POST', `/sync/${key}`, false)
  // A blocking request yields text only: this character set keeps every byte in the low half of one.
  request.overrideMimeType('text/plain; charset=x-user-defined')
  request.send(encodeFrame([channel, args]))
  const text = request.responseText
  const frame = new Uint8Array(text.length)
  for (let index = 0; index < text.length; index++) frame[index] = text.charCodeAt(index)
  return decodeFrame(frame)
}

type Listener = (...args: unknown[]) => void

/** The editor's messages to and from the core. The host's own channels are out of its reach. */
export class CorePort implements BridgePort {
  private readonly listeners = new Map<string, Set<Listener>>()

  constructor(
    private readonly key: string,
    readonly osPlatform: string,
    private readonly connection: Connection,
  ) {}

  async invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    try {
      if (isDesktopChannel(channel)) throw new Error('Error: No such channel')
      return await this.connection.invoke(channel, ...args)
    } catch (error) {
      throw new Error(`Error invoking remote method '${channel}': ${(error as Error).message}`)
    }
  }

  sendSync(channel: string, ...args: unknown[]): unknown {
    return askAndWait(this.key, channel, args)
  }

  send(channel: string, ...args: unknown[]): void {
    this.connection.send(channel, ...args)
  }

  on(channel: string, listener: Listener): () => void {
    const listeners = this.listeners.get(channel) ?? new Set()
    this.listeners.set(channel, listeners.add(listener))
    return () => listeners.delete(listener)
  }

  hear(channel: string, args: unknown[]): void {
    for (const listener of [...(this.listeners.get(channel) ?? [])]) listener(...args)
  }
}
