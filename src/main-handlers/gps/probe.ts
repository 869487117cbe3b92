import { reasonOf } from '@/utils/data/reasonOf'
import { isPositionSentence } from '@/utils/gps/nmea'
import { onLine } from './lines'
import { closeQuietly, type OpenPort, type SerialPorts } from './serialPorts'

const SAMPLE_LENGTH = 40

export interface ProbeStep {
  baud: number
  windowMs: number
}

/** Receivers come with any of these speeds; the usual ones get a second chance, as some wake up slowly. */
export const USB_PROBES: readonly ProbeStep[] = [
  { baud: 38400, windowMs: 5000 },
  ...[9600, 4800, 115200, 19200, 57600].map((baud) => ({ baud, windowMs: 2500 })),
  { baud: 38400, windowMs: 3000 },
  { baud: 9600, windowMs: 3000 },
]

export interface Probe {
  /** The port, open and streaming, if a receiver speaks there. */
  port?: OpenPort
  hasOpened: boolean
  /** Why the port failed. */
  error: string
  /** What was seen, for the diagnostics. */
  report: string
}

/** Listens for a receiver at one speed. What is given up, by the end of the window or the signal, is closed. */
export function probe(
  ports: SerialPorts,
  path: string,
  { baud, windowMs }: ProbeStep,
  signal: AbortSignal,
): Promise<Probe> {
  return new Promise((resolve) => {
    let port: OpenPort
    try {
      port = ports.open(path, baud)
    } catch (error) {
      return resolve({ hasOpened: false, error: reasonOf(error), report: '' })
    }
    let [hasOpened, bytes, sample, failure] = [false, 0, '', '']
    let isSettled = false

    async function settle(isReceiver: boolean): Promise<void> {
      if (isSettled) return
      isSettled = true
      clearTimeout(timer)
      signal.removeEventListener('abort', giveUp)
      const report =
        `probe ${baud} ${windowMs}ms opened=${hasOpened} bytes=${bytes} nmea=${isReceiver}` +
        (sample && !isReceiver ? ` sample="${sample}"` : '') +
        (failure ? ` err=${failure}` : '')
      // A port that failed to open never will.
      if (!isReceiver) await closeQuietly(port, hasOpened || failure !== '')
      resolve({ port: isReceiver ? port : undefined, hasOpened, error: failure, report })
    }
    const giveUp = () => void settle(false)
    const timer = setTimeout(giveUp, windowMs)
    signal.addEventListener('abort', giveUp)

    port.on('open', () => (hasOpened = true))
    port.on('error', (error) => {
      failure ||= error.message
      giveUp()
    })
    port.on('data', (data) => {
      bytes += data.length
      sample ||= Buffer.from(data)
        .toString('latin1')
        .replace(/[^ -~]/g, '.')
        .slice(0, SAMPLE_LENGTH)
    })
    onLine(port, (line) => {
      if (isPositionSentence(line)) void settle(true)
    })
  })
}
