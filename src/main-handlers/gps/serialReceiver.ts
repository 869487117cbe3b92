import { phrase } from '@/configs/i18n'
import { reasonOf } from '@/utils/data/reasonOf'
import { sleep } from '@/utils/data/sleep'
import { receiverPorts, guessTransport, type GpsPort } from '@/utils/gps/portNames'
import { GpsServiceBase, type GpsService } from '@/utils/gps/service'
import { findRateAnswer, ubxSetRate } from '@/utils/gps/ubx'
import { onLine } from './lines'
import { probe, USB_PROBES, type ProbeStep } from './probe'
import { closeQuietly, isPortBusyError, type OpenPort, type SerialPorts } from './serialPorts'

const GPS_UPDATE_HZ = 5
const RATE_ACK_MS = 2000
const SETTLE_MS = 300
const DIAG_MAX_LINES = 200

/** Its speed means nothing over the air. A quick series of openings upsets these receivers. */
const BLUETOOTH_PROBES: readonly ProbeStep[] = [
  { baud: 4800, windowMs: 10_000 },
  { baud: 4800, windowMs: 14_000 },
]
const BLUETOOTH_SETTLE_MS = 1500

const ERR_NO_DATA_USB = phrase(
  'Connected to the port, but no GPS data is coming from it. Check the receiver is plugged in and its light is on, that no other app is using it, and that its USB driver is installed.',
)
const ERR_NO_DATA_BLUETOOTH = phrase(
  'Connected to the port, but no GPS data is coming from it. Check the receiver is switched on, paired, and in range — some units need a moment after power-up.',
)
/** A cable that was pulled, or a receiver out of range. */
const ERR_NO_PORT = phrase(
  'The GPS receiver cannot be reached. Check that it is plugged in or in range, and switched on.',
)
const ERR_PORT_BUSY = phrase(
  'This port is already open in another app (or another copy of Velmora). Quit it — or unplug and replug the receiver — then connect again.',
)

/** The receiver on a serial port, at whatever speed it speaks. */
export class SerialGPSService extends GpsServiceBase implements GpsService {
  /** Of the newest attempt to connect, and of the connection that came of it; aborted by the next or by a disconnect. */
  private attempt = new AbortController()
  private port: OpenPort | undefined
  /** Over when all ports of earlier attempts are closed. */
  private closing: Promise<unknown> = Promise.resolve()
  private readonly notes: string[] = []

  constructor(private readonly loadPorts: () => Promise<SerialPorts>) {
    super()
    this.attempt.abort()
  }

  async listPorts(): Promise<GpsPort[]> {
    return receiverPorts(await (await this.loadPorts()).list())
  }

  async diagnostics(): Promise<string> {
    return this.notes.join('\n')
  }

  async disconnect(): Promise<void> {
    this.attempt.abort()
    await this.release()
    // A newer attempt speaks for itself.
    if (this.attempt.signal.aborted) this.setState('disconnected', 'Disconnected')
  }

  /** Over as soon as a receiver speaks, or quietly when a newer attempt or a disconnect has come in between. */
  async connect(path: string): Promise<void> {
    this.attempt.abort()
    const { signal } = (this.attempt = new AbortController())
    await this.release()
    if (signal.aborted) return
    this.setState('disconnected', 'Disconnected')
    this.notes.length = 0
    this.note(`connect ${path} platform=${process.platform}`)

    const isBluetooth = guessTransport(path) === 'bluetooth'
    this.setState(
      'connecting',
      isBluetooth ? phrase('Connecting to the receiver…') : phrase('Looking for GPS data…'),
    )
    const search = this.search(path, isBluetooth, signal)
    this.closing = search.catch(() => undefined)
    try {
      await search
    } catch (error) {
      if (signal.aborted) return
      this.attempt.abort()
      this.setState('error', reasonOf(error))
      throw error
    }
  }

  /** Fails with a text for the user when no receiver speaks. */
  private async search(path: string, isBluetooth: boolean, signal: AbortSignal): Promise<void> {
    const ports = await this.loadPorts()
    let failure = ''
    let isThere = true
    for (const step of isBluetooth ? BLUETOOTH_PROBES : USB_PROBES) {
      if (signal.aborted) return
      if (!isBluetooth)
        this.setState(
          'connecting',
          phrase('Looking for GPS data ({baud})…').replace('{baud}', String(step.baud)),
        )
      const { port, error, hasOpened, report } = await probe(ports, path, step, signal)
      if (signal.aborted) {
        if (port) await closeQuietly(port, true)
        return
      }
      if (report) this.note(report)
      if (port) {
        this.note(`LOCKED at ${step.baud}`)
        return this.receive(port, path, signal)
      }
      failure = error || failure
      isThere = hasOpened
      await sleep(isBluetooth ? BLUETOOTH_SETTLE_MS : SETTLE_MS)
    }
    this.note('FAILED — no baud produced valid NMEA')
    if (isPortBusyError(failure)) throw new Error(ERR_PORT_BUSY)
    if (!isThere) throw new Error(ERR_NO_PORT)
    throw new Error(isBluetooth ? ERR_NO_DATA_BLUETOOTH : ERR_NO_DATA_USB)
  }

  private receive(port: OpenPort, path: string, signal: AbortSignal): void {
    this.port = port
    onLine(port, (line) => {
      if (!signal.aborted) this.handleLine(line)
    })
    port.on('error', ({ message }) => {
      if (!signal.aborted) this.setState('error', message)
    })
    port.on('close', () => void this.reconnect(path, signal))
    this.requestUpdateRate(port, signal)
  }

  /** After a cable that was pulled, or a receiver that restarts. */
  private async reconnect(path: string, signal: AbortSignal): Promise<void> {
    if (signal.aborted) return
    this.port = undefined
    this.resetSession()
    this.setState('connecting', phrase('Reconnecting…'))
    await sleep(SETTLE_MS)
    // The state tells of a failure.
    if (!signal.aborted) await this.connect(path).catch(() => undefined)
  }

  /** Lets go of the port; over when it is closed, also for who asks meanwhile. */
  private async release(): Promise<void> {
    const { port } = this
    this.port = undefined
    this.resetSession()
    if (port) this.closing = Promise.all([this.closing, closeQuietly(port, true)])
    await this.closing
  }

  /** Five positions a second, where the receiver can. It goes on as it is where it cannot. */
  private requestUpdateRate(port: OpenPort, signal: AbortSignal): void {
    let received: Uint8Array = new Uint8Array()
    const end = (note: string) => {
      clearTimeout(timer)
      port.off('data', look)
      if (!signal.aborted) this.note(`rate: ${note}`)
    }
    const look = (bytes: Uint8Array) => {
      received = Buffer.concat([received, bytes]).subarray(-512)
      const answer = findRateAnswer(received)
      if (answer === 'ack') end(`receiver ACKed ${GPS_UPDATE_HZ} Hz`)
      if (answer === 'nak') end(`receiver NAKed ${GPS_UPDATE_HZ} Hz — kept its own rate`)
    }
    const timer = setTimeout(
      () =>
        end(
          `no ACK in ${RATE_ACK_MS}ms — receiver is not u-blox or ignored it, running at its default (likely 1 Hz)`,
        ),
      RATE_ACK_MS,
    )
    port.on('data', look)
    try {
      port.write(ubxSetRate(GPS_UPDATE_HZ))
    } catch (error) {
      console.warn('[gps] the receiver takes no orders:', error)
    }
  }

  private note(text: string): void {
    this.notes.push(`${new Date().toISOString().slice(11, 23)} ${text}`)
    if (this.notes.length > DIAG_MAX_LINES) this.notes.shift()
  }
}
