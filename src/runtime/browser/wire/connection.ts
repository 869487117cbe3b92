import { decodeFrame, draftFrame, type Draft } from './frame'
import { inOrder, packer, unpacker, type Frame, type Packing } from './packing'

type Message =
  | { kind: 'send'; channel: string; args: unknown[] }
  | { kind: 'invoke'; id: number; channel: string; args: unknown[] }
  | { kind: 'reply'; id: number; value?: unknown; error?: string }

/** What an end does with the messages and the requests of the other one. */
export interface Receiver {
  message(channel: string, args: unknown[]): void
  /** What it returns or throws is the answer. */
  request(channel: string, args: unknown[]): unknown
}

interface Pending {
  resolve(value: unknown): void
  reject(error: Error): void
}

export class ConnectionClosed extends Error {
  constructor() {
    super('The connection has closed')
  }
}

/** One end of the link between a page and the host. Both ends can send, ask and answer. */
export class Connection {
  private readonly pending = new Map<number, Pending>()
  private lastId = 0
  private readonly transmit: (draft: Draft) => void
  /** Takes each frame that the other end has sent. */
  readonly accept: (frame: Frame) => void

  constructor(
    transmit: (frame: Frame) => void,
    packing: Packing,
    private readonly receiver: Receiver,
  ) {
    this.transmit = inOrder(packer(packing), transmit)
    this.accept = inOrder(unpacker(packing), (frame) => this.receive(decodeFrame(frame) as Message))
  }

  send(channel: string, ...args: unknown[]): void {
    this.post({ kind: 'send', channel, args })
  }

  invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    const id = ++this.lastId
    return new Promise((resolve, reject) => {
      this.pending.set(id, { resolve, reject })
      this.post({ kind: 'invoke', id, channel, args })
    })
  }

  /** Fails every open request: the other end is gone. */
  close(): void {
    for (const { reject } of this.pending.values()) reject(new ConnectionClosed())
    this.pending.clear()
  }

  private receive(message: Message): void {
    if (message.kind === 'send') this.receiver.message(message.channel, message.args)
    else if (message.kind === 'invoke') void this.answer(message.id, message.channel, message.args)
    else if (message.kind === 'reply') this.settle(message)
  }

  private async answer(id: number, channel: string, args: unknown[]): Promise<void> {
    try {
      this.post({ kind: 'reply', id, value: await this.receiver.request(channel, args) })
    } catch (error) {
      this.post({ kind: 'reply', id, error: String(error) })
    }
  }

  private settle({ id, value, error }: Message & { kind: 'reply' }): void {
    const request = this.pending.get(id)
    this.pending.delete(id)
    if (error === undefined) request?.resolve(value)
    else request?.reject(new Error(error))
  }

  private post(message: Message): void {
    this.transmit(draftFrame(message))
  }
}
