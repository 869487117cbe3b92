export function isValidTimeZone(zone: string | null | undefined): zone is string {
  if (!zone) return false
  try {
    new Intl.DateTimeFormat('en', { timeZone: zone })
    return true
  } catch {
    return false
  }
}

function offsetAt(zone: string, instant: Date): number | null {
  const format = new Intl.DateTimeFormat('en', { timeZone: zone, timeZoneName: 'longOffset' })
  const name = format.formatToParts(instant).find(({ type }) => type === 'timeZoneName')?.value ?? ''
  if (name === 'GMT' || name === 'UTC') return 0
  const [, sign, hours, minutes = 0] = /^GMT([+-])(\d{2}):?(\d{2})?/.exec(name) ?? []
  if (!sign) return null
  return (sign === '-' ? -1 : 1) * (Number(hours) * 60 + Number(minutes))
}

/**
 * How far a zone's clocks are ahead of UTC at noon of a "YYYY-MM-DD" date, summer time included. Null rather
 * than this computer's own offset where the zone or the date is not known.
 */
export function utcOffsetMinutes(zone: string | null | undefined, isoDate: string): number | null {
  const noon = new Date(`${isoDate}T12:00:00Z`)
  return isValidTimeZone(zone) && !Number.isNaN(noon.getTime()) ? offsetAt(zone, noon) : null
}

/** The same when the zone's own clocks show a time, which differs in the night in which they are changed. */
export function offsetAtClock(zone: string, isoDate: string, clock = '12:00'): number | null {
  const atNoon = utcOffsetMinutes(zone, isoDate)
  const shown = Date.parse(`${isoDate}T${clock.trim().padStart(5, '0')}Z`)
  return atNoon === null || Number.isNaN(shown) ? atNoon : offsetAt(zone, new Date(shown - atNoon * 60_000))
}

/** What the clocks of a zone show at an instant, "HH:MM"; without a zone, those of this computer. */
export function localClock(instant: string | number, zone?: string): string | undefined {
  const date = new Date(instant)
  if (Number.isNaN(date.getTime()) || (zone && !isValidTimeZone(zone))) return undefined
  const clock = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const
  return new Intl.DateTimeFormat('en-GB', { ...clock, timeZone: zone || undefined }).format(date)
}
