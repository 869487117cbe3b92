const MINUTES_PER_DAY = 24 * 60

const pad = (value: number): string => String(value).padStart(2, '0')

/** A time of day in minutes past midnight: "7:05", "07:05:30" and ":30". Null for any other text. */
export function clockToMinutes(text: string | null | undefined): number | null {
  const match = /^\s*(\d{0,2}):(\d{1,2})(:\d{1,2})?\s*$/.exec(text ?? '')
  return match && Number(match[1]) * 60 + Number(match[2])
}

/** The same where a time is needed: midnight for what is none. */
export const parseClockTime = (text: string | null | undefined): number => clockToMinutes(text) ?? 0

/**
 * A duration in seconds, wherever it is typed or stored: "10" and "7.5" are minutes, "0:30", ":30" and "2:" hours
 * and minutes, "1:10:30" has seconds. 0 for none.
 */
export function parseAllotedTimeToSeconds(text: string | number | null | undefined): number {
  const typed = String(text ?? '').trim()
  if (!typed.includes(':')) return Math.max(0, Math.round((Number.parseFloat(typed) || 0) * 60))
  const parts = typed.split(':').map((part) => (part.trim() ? Number.parseInt(part, 10) : 0))
  if (parts.length > 3 || !parts.every((part) => part >= 0)) return 0
  const [hours = 0, minutes = 0, seconds = 0] = parts
  return hours * 3600 + minutes * 60 + seconds
}

/** The same duration in minutes, started ones counted whole; null for none. */
export function parseDuration(text: string | number | null | undefined): number | null {
  return Math.ceil(parseAllotedTimeToSeconds(text) / 60) || null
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
  const minutes = parseClockTime(to) - parseClockTime(from)
  return (minutes + MINUTES_PER_DAY) % MINUTES_PER_DAY
}

/** A start time that cannot be read counts as midnight. */
export function addMinutesToClockTime(startTime: string, minutesToAdd: number): string {
  return formatMinutesToTime(parseClockTime(startTime) + minutesToAdd)
}
