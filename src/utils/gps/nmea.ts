export const KMH_PER_KNOT = 1.852

/** Position, speed and course from any satellite system; and the quality of the fix. */
const RMC_RE = /^\$..RMC,/
const GGA_RE = /^\$..GGA,/

/** The body's checksum, as two hexadecimal digits. */
function nmeaChecksum(body: string): string {
  let sum = 0
  for (let i = 0; i < body.length; i++) sum ^= body.charCodeAt(i)
  return sum.toString(16).toUpperCase().padStart(2, '0')
}

/** A whole sentence, without its line end. */
export const nmeaSentence = (body: string): string => `$${body}*${nmeaChecksum(body)}`

export function nmeaChecksumOk(line: string): boolean {
  const start = line.indexOf('$')
  const end = line.lastIndexOf('*')
  if (start < 0 || end < start) return false
  return parseInt(line.slice(end + 1, end + 3), 16) === parseInt(nmeaChecksum(line.slice(start + 1, end)), 16)
}

/** The number that a field begins with. */
function numberIn(field: string | undefined): number | null {
  const value = parseFloat(field ?? '')
  return Number.isFinite(value) ? value : null
}

/** Signed degrees of a field in degrees and minutes, such as "4807.038" for 48° 7.038'. */
export function toDecimalDegrees(field: string | undefined, hemisphere: string | undefined): number | null {
  const value = numberIn(field)
  if (value === null) return null
  const degrees = Math.trunc(value / 100)
  const decimal = degrees + (value - 100 * degrees) / 60
  return hemisphere === 'S' || hemisphere === 'W' ? -decimal : decimal
}

/** Milliseconds since 1970 of "hhmmss.ss" and "ddmmyy"; null for what is no time. */
export function parseNmeaEpochMs(time = '', date = ''): number | null {
  const clock = /^(\d\d)(\d\d)(\d\d)(\.\d+)?$/.exec(time)
  const day = /^(\d\d)(\d\d)(\d\d)$/.exec(date)
  if (!clock || !day) return null
  const [hours, minutes, seconds, fraction] = clock.slice(1).map((part) => Number(part ?? 0))
  const [dayOfMonth, month, year] = day.slice(1).map(Number)
  // The second 60 is a leap second.
  if (hours! > 23 || minutes! > 59 || seconds! > 60) return null
  if (dayOfMonth! < 1 || dayOfMonth! > 31 || month! < 1 || month! > 12) return null
  const fullYear = year! >= 80 ? 1900 + year! : 2000 + year!
  return (
    Date.UTC(fullYear, month! - 1, dayOfMonth, hours, minutes, seconds) + Math.round((fraction ?? 0) * 1000)
  )
}

const fieldsOf = (line: string, pattern: RegExp): string[] | null =>
  pattern.test(line) && nmeaChecksumOk(line) ? line.split(',') : null

export function parseRMC(line: string) {
  const fields = fieldsOf(line, RMC_RE)
  if (!fields) return null
  const knots = numberIn(fields[7])
  return {
    valid: fields[2] === 'A',
    lat: toDecimalDegrees(fields[3], fields[4]),
    lon: toDecimalDegrees(fields[5], fields[6]),
    speedKmh: knots === null ? null : knots * KMH_PER_KNOT,
    headingDeg: numberIn(fields[8]),
    fixEpochMs: parseNmeaEpochMs(fields[1], fields[9]),
  }
}

export function parseGGA(line: string) {
  const fields = fieldsOf(line, GGA_RE)
  if (!fields) return null
  const whole = (field: string | undefined) => {
    const value = numberIn(field)
    return value === null ? null : Math.trunc(value)
  }
  return { quality: whole(fields[6]), sats: whole(fields[7]), altM: numberIn(fields[9]) }
}

/** Whether a line is one of the sentences that a receiver is known by. */
export const isPositionSentence = (line: string): boolean =>
  (RMC_RE.test(line) || GGA_RE.test(line)) && line.includes('*')
