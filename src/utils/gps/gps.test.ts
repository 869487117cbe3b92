/*
 * Follows a receiver's data from the serial port to a place on the map: ports are sorted and
 * named, the rate order and its answer are checked byte by byte, sentences are merged into a fix,
 * and the fix is carried forward in time. The clock is passed in as a number throughout, so
 * nothing here waits or depends on the time of day.
 */
import { describe, expect, it } from 'vitest'
import { NmeaFixAggregator, type GpsFix } from './fix'
import { destinationPoint, metresBetween } from './geometry'
import { nmeaSentence, parseNmeaEpochMs } from './nmea'
import { receiverPorts } from './portNames'
import { projectFixForward } from './projection'
import { findRateAnswer, ubxSetRate } from './ubx'

describe('sentences', () => {
  const RMC = 'GPRMC,123519,A,4807.038,N,01131.000,E,022.4,084.4,230394,003.1,W'

  // The two letters that name the satellite system make no difference. 4807.038 is 48 + 7.038 / 60
  // = 48.1173 degrees, and 22.4 knots times 1.852 are 41.4848 km/h.
  it.each([RMC, RMC.replace('GPRMC', 'GNRMC')])('%s gives position, speed, course and time', (body) => {
    expect(new NmeaFixAggregator().ingest(nmeaSentence(body), 5)).toEqual({
      valid: true,
      lat: expect.closeTo(48.1173, 6),
      lon: expect.closeTo(11.516667, 6),
      quality: 0,
      sats: null,
      speedKmh: expect.closeTo(41.4848, 6),
      headingDeg: 84.4,
      altM: null,
      receivedAt: 5,
      fixEpochMs: Date.UTC(1994, 2, 23, 12, 35, 19),
    })
  })

  it('counts only whole ones', () => {
    const sentences = new NmeaFixAggregator()
    const whole = nmeaSentence(RMC)
    expect(
      sentences.ingest(
        whole.replace(/..$/, (sum) => sum.toLowerCase()),
        0,
      ),
    ).not.toBeNull()
    // A missing checksum, a changed digit, a letter ahead of the "$" and a lost beginning each
    // make the line count for nothing.
    for (const broken of [whole.slice(0, -2), whole.replace('4807', '4808'), `x${whole}`, whole.slice(9)])
      expect(sentences.ingest(broken, 0)).toBeNull()
  })

  it('complete each other, and a blank field keeps what was known', () => {
    // One aggregator takes all the lines below, so their order matters.
    const sentences = new NmeaFixAggregator()
    const tell = (body: string) => sentences.ingest(nmeaSentence(body), 0)
    expect(tell('GPGGA,1,,,,,1,08,0.9,545.4,M,,,,')).toMatchObject({
      valid: false,
      lat: 0,
      sats: 8,
      altM: 545.4,
    })
    // The receiver's "A" is not enough as long as no coordinates have come.
    expect(tell('GPRMC,1,A,,,,,,,,,')).toMatchObject({ valid: false })
    // Coordinates are kept even from a sentence marked "V"; they are what makes the next "A"
    // valid.
    expect(tell('GPRMC,1,V,4807.038,S,01131.000,W,9,,,,')).toMatchObject({ valid: false, speedKmh: 16.668 })
    // In this kind of sentence a blank speed does clear the old one; only blank coordinates leave
    // the position as it was.
    expect(tell('GPRMC,1,A,,,,,,,,,')).toMatchObject({ valid: true, speedKmh: null, altM: 545.4 })
    const { lat, lon } = tell('GPGGA,1,,,,,2,,,,M,,,,')!
    expect([lat, lon]).toEqual([expect.closeTo(-48.1173, 6), expect.closeTo(-11.516667, 6)])
  })

  // Second 60 rolls over into the next day, here into the year 2000. Two-digit years from 80 on
  // belong to the 1900s, so 79 is 2079. Parts of a second are rounded to milliseconds.
  it.each([
    ['235960', '311299', Date.UTC(2000, 0, 1)],
    ['120000.1234', '010180', Date.UTC(1980, 0, 1, 12) + 123],
    ['120000', '010179', Date.UTC(2079, 0, 1, 12)],
    ['240000', '010120', null],
    ['120000', '000120', null],
    ['1200', '010120', null],
  ])('%s on %s is %s', (time, date, epoch) => expect(parseNmeaEpochMs(time, date)).toBe(epoch))
})

describe('the order for five positions a second', () => {
  it('is as a u-blox receiver knows it', () => {
    const bytes = 'b5 62 06 8a 0a 00 00 03 00 00 01 00 21 30 c8 00 b7 93'
    expect([...ubxSetRate(5)].map((byte) => byte.toString(16).padStart(2, '0')).join(' ')).toBe(bytes)
    for (const hz of [0, NaN, 3, 6]) expect(() => ubxSetRate(hz)).toThrow()
  })

  // A stray byte goes ahead of each answer, so it has to be found within the stream. One that is
  // cut short, or that belongs to another order, is no answer.
  it.each([
    [[0x05, 0x01, 2, 0, 0x06, 0x8a, 0, 0], 'ack'],
    [[0x05, 0x00, 2, 0, 0x06, 0x8a, 0, 0], 'nak'],
    [[0x05, 0x01, 2, 0, 0x06, 0x8a], null],
    [[0x05, 0x01, 2, 0, 0x06, 0x01, 0, 0], null],
  ])('answered with %j is %s', (answer, meaning) =>
    expect(findRateAnswer(new Uint8Array([0x24, 0xb5, 0x62, ...answer]))).toBe(meaning),
  )
})

it('names the ports as a driver knows them, the likeliest first', () => {
  const ports = [
    { path: '/dev/ttyS0' },
    { path: '/dev/tty.usbserial-A' },
    { path: '/dev/tty.usbmodem1' },
    { path: '/dev/tty.Bluetooth-Incoming-Port' },
    { path: '/dev/tty.wlan-debug' },
    { path: 'COM7', friendlyName: 'Prolific USB-to-Serial Comm Port (COM7)' },
    { path: 'COM8', friendlyName: 'Standard Serial over Bluetooth link (COM8)' },
    { path: '/dev/ttyUSB0', manufacturer: 'Globalsat' },
  ]
  // Ports that would all be called "USB GPS" get their own names in brackets, while COM7 has its
  // number already. Bluetooth ports are left out, and USB comes before unknown whatever the path.
  expect(receiverPorts(ports).map(({ label, transport }) => [label, transport])).toEqual([
    ['USB GPS (usbmodem1)', 'usb'],
    ['USB GPS (usbserial-A)', 'usb'],
    ['USB GPS (/dev/ttyUSB0)', 'usb'],
    ['USB GPS (COM7)', 'usb'],
    ['/dev/ttyS0', 'unknown'],
  ])
})

describe('the position at this moment', () => {
  // 36 km/h are 10 metres a second. At 10,000 the satellites' clock makes the fix 500 ms old,
  // which is 5 metres; our own clock makes it 1000 ms, which is 10.
  const fix: GpsFix = {
    ...{ valid: true, lat: 45, lon: 179.9999, quality: 1, sats: 8, altM: null },
    ...{ speedKmh: 36, headingDeg: 90, receivedAt: 9000, fixEpochMs: 9500 },
  }

  // A satellite time 5000 ms back is over the limit of 2000, so our own clock decides. In the last
  // row that one gives 3000 ms, and the position stays put.
  it.each([
    ['by the satellites’ clock', {}, 5],
    ['by our own where that is far off', { fixEpochMs: 5000 }, 10],
    ['not in walking pace', { speedKmh: 1.5 }, 0],
    ['not without a course', { headingDeg: null }, 0],
    ['not from an old fix', { fixEpochMs: null, receivedAt: 7000 }, 0],
  ])('is carried on %s', (_, change, metres) => {
    const place = projectFixForward({ ...fix, ...change }, 10_000)
    expect(metresBetween(fix, place)).toBeCloseTo(metres, 3)
  })

  it('may cross the date line', () => {
    // At 45 degrees north 1000 metres are about 0.0127 degrees of longitude, so 179.9999 runs past
    // 180 and comes out as -179.9874.
    const { lat, lon } = destinationPoint(fix, 90, 1000)
    expect([lat, lon]).toEqual([expect.closeTo(45, 4), expect.closeTo(-179.9874, 3)])
  })
})
