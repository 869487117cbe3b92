/*
 * Plays a drive along a computed track to whoever listens to the GPS service. Once connected, a
 * timer takes one point per second, writes it as two NMEA sentences and hands them to `handleLine`
 * of the base class; after the last point it starts over.
 */
import { phrase } from '@/configs/i18n'
import { bearing } from '@/utils/gps/geometry'
import { KMH_PER_KNOT, nmeaSentence } from '@/utils/gps/nmea'
import { GpsServiceBase, type GpsService } from '@/utils/gps/service'
import type { Position } from '@/utils/route/track/greatCircle'

const INTERVAL_MS = 1000
const SPEED_KNOTS = (40 / KMH_PER_KNOT).toFixed(2)
const RADIANS = Math.PI / 180

/** A gently winding track of some six kilometres. */
function defaultRoute(): Position[] {
  let [lat, lon, heading] = [39.3821, -119.8379, 45]
  return Array.from({ length: 240 }, (_, i) => {
    heading += 4 * Math.sin(i / 18)
    lat += 0.00025 * Math.cos(heading * RADIANS)
    // A degree of longitude shrinks with the cosine of the latitude, so the step is stretched to
    // keep its length on the ground.
    lon += (0.00025 * Math.sin(heading * RADIANS)) / Math.cos(lat * RADIANS)
    return { lat, lon }
  })
}

/** Degrees as a sentence tells them: "3922.9260,N". */
function encode(degrees: number, [positive, negative]: [string, string], digits: number): string {
  // In ten-thousandths of a minute, so that no minute reads 60.
  const minutes = Math.round(Math.abs(degrees) * 60 * 1e4)
  // For -119.8379 there are 71902740 parts: 119 whole degrees and 502740 left over, which gives
  // "11950.2740,W".
  const whole = Math.floor(minutes / 60e4)
  const rest = ((minutes - whole * 60e4) / 1e4).toFixed(4).padStart(7, '0')
  return `${String(whole).padStart(digits, '0')}${rest},${degrees < 0 ? negative : positive}`
}

/** A receiver for a demonstration: it drives the same road round and round. */
export class GPSSimulator extends GpsServiceBase implements GpsService {
  private readonly route = defaultRoute()
  private next = 0
  private timer: ReturnType<typeof setInterval> | undefined

  async connect(): Promise<void> {
    // Stops a timer that still runs; otherwise a second call would leave two of them ticking.
    await this.disconnect()
    this.next = 0
    this.setState('connecting', phrase('Starting simulator…'))
    this.timer = setInterval(() => this.tick(), INTERVAL_MS)
    // The interval fires only after a second, so the first position is sent by hand.
    this.tick()
  }

  async disconnect(): Promise<void> {
    clearInterval(this.timer)
    this.resetSession()
    this.setState('disconnected', 'Simulator stopped')
  }

  private tick(): void {
    const here = this.route[this.next]!
    // The first point of each round has none before it and is compared with itself.
    const before = this.route[this.next - 1] ?? here
    this.next = (this.next + 1) % this.route.length
    const place = `${encode(here.lat, ['N', 'S'], 2)},${encode(here.lon, ['E', 'W'], 3)}`
    const heading = bearing(before, here).toFixed(2)
    this.handleLine(nmeaSentence(`GPRMC,000000.000,A,${place},${SPEED_KNOTS},${heading},010170,,,A`))
    this.handleLine(nmeaSentence(`GPGGA,000000.000,${place},1,08,0.9,1450.0,M,-21.2,M,,`))
  }
}
