/*
 * Sends commands to the browser as JSON messages, each ended by a zero byte, and sorts what comes
 * back. A command is numbered and parked until the answer with the same number settles its
 * promise. A message without a number is a notice and goes to the listeners of its method. Once
 * the input pipe closes, the commands still parked are rejected.
 */
import type { Readable, Writable } from 'node:stream'
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping'

type Commands = ProtocolMapping.Commands
type Events = ProtocolMapping.Events

export type Command = keyof Commands
export type Params<K extends Command> = Commands[K]['paramsType'][0]
export type Result<K extends Command> = Commands[K]['returnType']

interface Incoming {
  id?: number
  method?: keyof Events
  params?: unknown
  sessionId?: string
  result?: unknown
  error?: { message: string }
}

interface Pending {
  resolve(result: never): void
  reject(error: Error): void
}

type Listener = (params: never, sessionId: string | undefined) => void

/** The browser's DevTools protocol over a pair of pipes, for commands and notices, not for bulk data. */
export class DevTools {
  private readonly pending = new Map<number, Pending>()
  private readonly listeners = new Map<string, Listener[]>()
  private lastId = 0
  /**
   * Pieces of a message whose closing zero byte has not arrived yet.
   */
  private rest: Buffer[] = []

  constructor(
    private readonly output: Writable,
    input: Readable,
  ) {
    // The browser may end at any moment; its exit is heard elsewhere.
    output.on('error', () => {})
    input.on('error', () => {})
    input.on('data', (chunk: Buffer) => this.read(chunk))
    input.on('close', () => this.failAll())
  }

  send<K extends Command>(method: K, params?: Params<K>, sessionId?: string): Promise<Result<K>> {
    const id = ++this.lastId
    return new Promise((resolve, reject) => {
      this.pending.set(id, { resolve, reject })
      this.output.write(JSON.stringify({ id, method, params, sessionId }) + '\0')
    })
  }

  on<K extends keyof Events>(
    method: K,
    listener: (params: Events[K][0], sessionId: string | undefined) => void,
  ): void {
    // Builds a new array, so a listener added while a notice is being handed out hears only the
    // next one.
    this.listeners.set(method, [...(this.listeners.get(method) ?? []), listener as Listener])
  }

  /**
   * Chunks end anywhere: after `{"id":1` and `}\0{"id":2` the first message is accepted and
   * `{"id":2` waits in `rest`. Bytes are joined before decoding, because a character may be split
   * between two chunks.
   */
  private read(chunk: Buffer): void {
    let end: number
    while ((end = chunk.indexOf(0)) >= 0) {
      const text = Buffer.concat([...this.rest, chunk.subarray(0, end)]).toString()
      this.rest = []
      chunk = chunk.subarray(end + 1)
      this.accept(JSON.parse(text) as Incoming)
    }
    if (chunk.length) this.rest.push(chunk)
  }

  private accept({ id, method, params, sessionId, result, error }: Incoming): void {
    if (id === undefined) {
      for (const listener of this.listeners.get(method ?? '') ?? []) listener(params as never, sessionId)
      return
    }
    // An answer whose number is not parked is dropped.
    const command = this.pending.get(id)
    this.pending.delete(id)
    if (error) command?.reject(new Error(error.message))
    else command?.resolve(result as never)
  }

  private failAll(): void {
    for (const { reject } of this.pending.values()) reject(new Error('The browser has ended'))
    this.pending.clear()
  }
}
