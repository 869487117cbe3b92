/*
 * Times are typed by hand, stored by older versions and imported, and each reader forgives something
 * else. The six ways to read one stand here side by side, since they differ only in bad text.
 */

const MINUTES_PER_DAY = 24 * 60

const pad = (value: number): string => String(value).padStart(2, '0')

/** "7:05" or "07:05" and nothing around it, in minutes past midnight; anything else is midnight. */
export function parseClockTime(text: string): number {
  const match = /^(\d{1,2}):(\d{2})$/.exec(text)
  return match ? Number(match[1]) * 60 + Number(match[2]) : 0
}

/** The first two parts between colons; null when either is no number. */
export function clockToMinutes(text: string | null | undefined): number | null {
  const [hours = '', minutes = ''] = text?.split(':') ?? []
  if (!hours.trim() || !minutes.trim()) return null
  const sum = Number(hours) * 60 + Number(minutes)
  return Number.isNaN(sum) ? null : sum
}

/** As `clockToMinutes`, but a part left empty counts 0: ":30" is half past midnight. */
export function parseTimeOfDay(text: string | null | undefined): number | null {
  if (!text?.includes(':')) return null
  const [hours, minutes] = text.split(':')
  const sum = Number(hours) * 60 + Number(minutes)
  return Number.isNaN(sum) ? null : sum
}

/** Never fails: a part that is no number counts 0, and so does a text without a colon. */
export function parseTimeToMinutes(text: string | null | undefined): number {
  if (!text?.includes(':')) return 0
  const [hours, minutes] = text.split(':')
  return (Number(hours) || 0) * 60 + (Number(minutes) || 0)
}

/** A typed allowance in seconds: "10" and "7.5" are minutes, "0:30" hours and minutes, "1:10:30" with seconds. */
export function parseAllotedTimeToSeconds(text: string | null | undefined): number {
  const typed = text?.trim()
  if (!typed) return 0
  if (!typed.includes(':')) return Math.round((Number.parseFloat(typed) || 0) * 60)
  const parts = typed.split(':').map((part) => Number.parseInt(part, 10))
  if (parts.length > 3 || parts.some(Number.isNaN)) return 0
  const [hours = 0, minutes = 0, seconds = 0] = parts
  return hours * 3600 + minutes * 60 + seconds
}

/** A typed duration in minutes: "45", "1:30", ":30" and "1:" are all times, "0:00" is none. */
export function parseDuration(text: string): number | null {
  const parts = text.trim().split(':')
  const [hours = 0, minutes = 0] = (parts.length > 1 ? parts : ['', ...parts]).map((part) =>
    part.trim() ? Number.parseInt(part, 10) : 0,
  )
  const sum = hours * 60 + minutes
  return sum > 0 ? sum : null
}

/** The same text for minutes that have been read: "1:30", and nothing for none. */
export function formatDuration(minutes: number | null | undefined): string {
  return formatTimeString(Math.round(minutes ?? 0) * 60)
}

/** A duration as "h:mm", started minutes counted whole; empty for none. */
export function formatTimeString(seconds: number): string {
  if (!(seconds > 0)) return ''
  const minutes = Math.ceil(seconds / 60)
  return `${Math.floor(minutes / 60)}:${pad(minutes % 60)}`
}

export function formatClockTime(hours: number, minutes: number): string {
  return `${pad(hours)}:${pad(minutes)}`
}

/** Minutes past midnight as "HH:MM", rounded to whole minutes and wrapped into one day. */
export function formatMinutesToTime(minutes: number): string {
  const whole = Math.round(minutes) % MINUTES_PER_DAY
  const ofDay = whole < 0 ? whole + MINUTES_PER_DAY : whole
  return formatClockTime(Math.floor(ofDay / 60), ofDay % 60)
}

/** Minutes from one clock time to the next time that it is the other. */
export function minutesBetween(from: string, to: string): number {
  const minutes = parseTimeToMinutes(to) - parseTimeToMinutes(from)
  return (minutes + MINUTES_PER_DAY) % MINUTES_PER_DAY
}

/** A start time that cannot be read counts as midnight. */
export function addMinutesToClockTime(startTime: string, minutesToAdd: number): string {
  return formatMinutesToTime(parseClockTime(startTime) + minutesToAdd)
}
