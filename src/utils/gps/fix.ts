import { parseGGA, parseRMC } from './nmea'

/** What a receiver knows, merged from its last sentences. */
export interface GpsFix {
  valid: boolean
  /** 0 until there was a position. */
  lat: number
  lon: number
  /** 0 none, 1 GPS, 2 with corrections. */
  quality: number
  sats: number | null
  speedKmh: number | null
  headingDeg: number | null
  /** Metres above sea level. */
  altM: number | null
  /** Milliseconds since 1970 on this computer's clock. */
  receivedAt: number
  /** The same by the satellites' clock. */
  fixEpochMs: number | null
}

/** Puts a connection's sentences together: some tell the position, others the height. */
export class NmeaFixAggregator {
  private hasPosition = false
  private fix: Omit<GpsFix, 'receivedAt'> = {
    valid: false,
    lat: 0,
    lon: 0,
    quality: 0,
    sats: null,
    speedKmh: null,
    headingDeg: null,
    altM: null,
    fixEpochMs: null,
  }

  /** The fix as it is after this line; null for a line that tells nothing. */
  ingest(line: string, now: number): GpsFix | null {
    const position = parseRMC(line)
    if (position) {
      const { lat, lon, ...rest } = position
      Object.assign(this.fix, rest)
      if (lat !== null && lon !== null) {
        Object.assign(this.fix, { lat, lon })
        this.hasPosition = true
      }
      return this.snapshot(now)
    }
    const quality = parseGGA(line)
    if (!quality) return null
    // A blank field says nothing new.
    Object.assign(this.fix, Object.fromEntries(Object.entries(quality).filter(([, value]) => value !== null)))
    return this.snapshot(now)
  }

  snapshot(now: number): GpsFix {
    return { ...this.fix, valid: this.fix.valid && this.hasPosition, receivedAt: now }
  }
}
