/*
 * Runs the serial GPS service against simulated cables on a fake clock, so that searches lasting
 * many seconds pass at once. The service opens its ports through `ports`, which keeps each one in
 * `opened`; `speed` and `refusal` decide how a port behaves 20 ms later. The tests then compare
 * the ports still open, the states told and the diagnostics.
 */
import { EventEmitter } from 'node:events'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nmeaSentence } from '@/utils/gps/nmea'
import type { OpenPort, SerialPorts } from './serialPorts'
import { SerialGPSService } from './serialReceiver'

const RMC = `${nmeaSentence('GPRMC,123519,A,4807.038,N,01131.000,E,022.4,084.4,230394,,')}\r\n`

/** A receiver on a cable, which speaks at one speed and is noise at all others. */
class Cable extends EventEmitter implements OpenPort {
  isOpen = false
  written: Uint8Array[] = []
  constructor(
    readonly path: string,
    readonly baud: number,
  ) {
    super()
  }
  write = (bytes: Uint8Array) => this.written.push(bytes)
  say = (text: string) => this.emit('data', Buffer.from(text, 'latin1'))
  /**
   * The flag falls first and "close" comes last, so whoever hears the event finds the port closed
   * already.
   */
  close(done?: () => void): void {
    this.isOpen = false
    done?.()
    this.emit('close')
  }
}

/**
 * `speed` 0 makes a port that opens but stays silent; a `refusal` that is not empty makes every
 * opening fail with that text.
 */
let opened: Cable[]
let speed: number
let refusal: string
let states: string[]
let service: SerialGPSService

const ports: SerialPorts = {
  list: async () => [],
  open(path, baud) {
    const cable = new Cable(path, baud)
    opened.push(cable)
    setTimeout(() => {
      if (refusal) return void cable.emit('error', new Error(refusal))
      cable.isOpen = true
      cable.emit('open')
      // The first sentence lacks its beginning, as when one starts to listen in the middle of a
      // transmission; the second is whole.
      if (speed) cable.say(baud === speed ? RMC.slice(9) + RMC : '\x00\xff~garbled')
    }, 20)
    return cable
  },
}
const openNow = () => opened.filter(({ isOpen }) => isOpen)

beforeEach(() => {
  vi.useFakeTimers()
  opened = []
  states = []
  speed = 9600
  refusal = ''
  service = new SerialGPSService(async () => ports)
  service.on('state', (state, detail) => states.push(`${state}: ${detail}`))
})
afterEach(() => void vi.useRealTimers())

it('finds the speed of a receiver, asks for five positions a second and tells when it falls silent', async () => {
  const connecting = service.connect('/dev/ttyUSB0')
  // Enough for the whole 5000 ms window at 38400, the pause of 300 ms and the first data at 9600.
  await vi.advanceTimersByTimeAsync(6000)
  await connecting
  const [port, ...others] = openNow()
  // The single write is the request for the update rate; the search itself sends nothing.
  expect([port!.baud, others.length, port!.written.length]).toEqual([9600, 0, 1])

  // A sentence in two pieces gives a fix only once its end has arrived.
  port!.say(RMC.slice(0, 30))
  expect(service.lastFix()).toBeNull()
  port!.say(RMC.slice(30))
  expect(service.lastFix()).toMatchObject({ valid: true })
  // Also longer than the 2000 ms that the service waits for an answer about the rate, hence "no
  // ACK" in the notes.
  await vi.advanceTimersByTimeAsync(4000)
  expect(service.lastFix()).toMatchObject({ valid: false })
  expect(states.slice(-2)).toEqual(['connected: Fix', 'stale: No recent data'])
  expect(await service.diagnostics()).toMatch(
    /connect \/dev\/ttyUSB0.*\n.*probe 38400 5000ms opened=true bytes=\d+ nmea=false sample="\.\.~garbled"\n.*nmea=true\n.*LOCKED at 9600\n.*no ACK/,
  )
})

// A silent port uses up every window, so it needs the long time. A refused one fails after 20 ms
// and is followed by a pause of 300 ms: eight steps take about 2560 ms, within the 3000.
it.each([
  ['', /no GPS data is coming/, 27_000],
  ['Error: No such file or directory, cannot open /dev/ttyUSB0', /cannot be reached/, 3000],
  ['Error: Resource temporarily unavailable Cannot lock port', /already open in another app/, 3000],
])('says what is wrong with a port that gives nothing (%s)', async (text, message, time) => {
  speed = 0
  refusal = text
  // The expectation is attached before the clock moves; otherwise the promise would reject with
  // nobody listening.
  const failure = expect(service.connect('/dev/ttyUSB0')).rejects.toThrow(message)
  await vi.advanceTimersByTimeAsync(time)
  await failure
  expect([opened.length, openNow().length]).toEqual([8, 0])
  expect(states.at(-1)).toMatch(message)
})

it('comes back when the cable was pulled, and stays away after a disconnect', async () => {
  void service.connect('/dev/ttyUSB0')
  await vi.advanceTimersByTimeAsync(6000)
  // The service did not ask for this close, so its signal is not aborted and it reconnects: 300 ms
  // of waiting, then a new search from 38400 on.
  openNow()[0]!.close()
  expect([states.at(-1), service.lastFix()]).toEqual(['connecting: Reconnecting…', null])
  await vi.advanceTimersByTimeAsync(6000)
  expect(openNow().length).toBe(1)

  // Here the signal is aborted before the port closes, so the same "close" event starts nothing,
  // however long one waits.
  await service.disconnect()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([openNow().length, states.at(-1)]).toEqual([0, 'disconnected: Disconnected'])
})

it.each(['/dev/ttyUSB0', '/dev/rfcomm0'])('leaves %s for a newer choice at any moment', async (path) => {
  speed = 4800
  // Moments 0 and 10 come before the port opens at 20 ms, the others later in the attempt. The
  // rounds share one service, so each also has to replace the connection that the round before
  // left open.
  for (const moment of [0, 10, 300, 5100, 8000, 9000]) {
    const first = service.connect(path)
    await vi.advanceTimersByTimeAsync(moment)
    const second = service.connect('/dev/ttyACM1')
    await vi.advanceTimersByTimeAsync(30_000)
    // The attempt that was overtaken resolves too; it must not reject.
    await Promise.all([first, second])
    expect(openNow().map((port) => port.path)).toEqual(['/dev/ttyACM1'])
  }
})
