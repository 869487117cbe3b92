import { NmeaFixAggregator, type GpsFix } from './fix'

/** "no-fix": the receiver speaks, but does not know where it is. "stale": it has fallen silent. */
export type GpsState = 'idle' | 'connecting' | 'connected' | 'no-fix' | 'stale' | 'disconnected' | 'error'

export interface GpsEvents {
  fix: [fix: GpsFix]
  state: [state: GpsState, detail: string]
  /** A line as the receiver has sent it. */
  sentence: [line: string]
}

export type GpsHandler<K extends keyof GpsEvents> = (...args: GpsEvents[K]) => void

/** A receiver, be it a real one in the core or a page's simulation. */
export interface GpsService {
  /** Fails with a text for the user. */
  connect(path: string): Promise<void>
  disconnect(): Promise<void>
  lastFix(): GpsFix | null
  on<K extends keyof GpsEvents>(event: K, handler: GpsHandler<K>): void
  off<K extends keyof GpsEvents>(event: K, handler: GpsHandler<K>): void
}

/** Tells the handlers of an event; one that fails keeps nothing from the others. */
export class GpsListeners {
  private readonly handlers: { [K in keyof GpsEvents]: Set<GpsHandler<K>> } = {
    fix: new Set(),
    state: new Set(),
    sentence: new Set(),
  }

  constructor(private readonly tag = '[gps]') {}

  on<K extends keyof GpsEvents>(event: K, handler: GpsHandler<K>): void {
    this.handlers[event].add(handler)
  }

  off<K extends keyof GpsEvents>(event: K, handler: GpsHandler<K>): void {
    this.handlers[event].delete(handler)
  }

  emit<K extends keyof GpsEvents>(event: K, ...args: GpsEvents[K]): void {
    for (const handler of [...this.handlers[event]]) {
      try {
        handler(...args)
      } catch (error) {
        console.error(`${this.tag} listener error`, error)
      }
    }
  }
}

/** Without a usable sentence for this long, a receiver has fallen silent. */
export const STALE_MS = 4000

/** Makes fixes and states of the lines that a receiver sends. */
export abstract class GpsServiceBase extends GpsListeners {
  private sentences = new NmeaFixAggregator()
  private last: GpsFix | null = null
  private staleTimer: ReturnType<typeof setTimeout> | undefined

  lastFix(): GpsFix | null {
    return this.last
  }

  protected setState(state: GpsState, detail: string): void {
    this.emit('state', state, detail)
  }

  protected handleLine(line: string): void {
    this.emit('sentence', line)
    const fix = this.sentences.ingest(line, Date.now())
    if (!fix) return
    this.last = fix
    this.emit('fix', fix)
    clearTimeout(this.staleTimer)
    this.staleTimer = setTimeout(() => this.fallSilent(), STALE_MS)
    if (fix.valid) this.setState('connected', 'Fix')
    else this.setState('no-fix', 'No fix yet')
  }

  /** What was known belongs to a connection that is over. */
  protected resetSession(): void {
    clearTimeout(this.staleTimer)
    this.sentences = new NmeaFixAggregator()
    this.last = null
  }

  private fallSilent(): void {
    if (this.last) this.last = { ...this.last, valid: false }
    this.setState('stale', 'No recent data')
  }
}
