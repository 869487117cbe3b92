export function isValidTimeZone(zone: string | null | undefined): zone is string {
  if (!zone) return false
  try {
    new Intl.DateTimeFormat('en', { timeZone: zone })
    return true
  } catch {
    return false
  }
}

/**
 * How far a zone's clocks are ahead of UTC at noon of a "YYYY-MM-DD" date, summer time included. Null rather
 * than this computer's own offset where the zone or the date is not known.
 */
export function utcOffsetMinutes(zone: string | null | undefined, isoDate: string): number | null {
  const noon = new Date(`${isoDate}T12:00:00Z`)
  if (!isValidTimeZone(zone) || Number.isNaN(noon.getTime())) return null
  const format = new Intl.DateTimeFormat('en', { timeZone: zone, timeZoneName: 'longOffset' })
  const name = format.formatToParts(noon).find(({ type }) => type === 'timeZoneName')?.value ?? ''
  if (name === 'GMT' || name === 'UTC') return 0
  const [, sign, hours, minutes = 0] = /^GMT([+-])(\d{2}):?(\d{2})?/.exec(name) ?? []
  if (!sign) return null
  return (sign === '-' ? -1 : 1) * (Number(hours) * 60 + Number(minutes))
}
