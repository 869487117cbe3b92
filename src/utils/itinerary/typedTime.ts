import { formatClockTime, formatTimeString, parseAllotedTimeToSeconds, parseDuration } from './clockTexts'

/** What a duration looks like while its digits are typed: 1, 12, 1:23, 12:30. */
export function withColon(text: string): string {
  const typed = text.replace(/[^\d:]/g, '')
  const [hours = '', minutes] = typed.split(':')
  if (minutes !== undefined && minutes.length <= 2) return `${hours}:${minutes}`
  const digits = typed.replaceAll(':', '')
  return digits.length > 2 ? `${digits.slice(0, -2)}:${digits.slice(-2)}` : digits
}

/** The typed duration as "h:mm"; an hour has no more than 59 minutes. Empty for none. */
export function typedDuration(text: string): string {
  return formatTimeString(parseAllotedTimeToSeconds(text.trim().replace(/:([6-9]\d)/, ':59')))
}

/** Typed minutes; 0 for what is no number of them. */
export const typedMinutes = (text: string): number => parseDuration(text) ?? 0

/** A typed time of day as "HH:MM"; undefined where it is none. */
export function typedClockTime(text: string): string | undefined {
  if (/[^\d:.h\s]/i.test(text)) return undefined
  const [, hours, minutes = '0'] = /^(\d{1,2})(?::(\d{1,2}))?$/.exec(withColon(text)) ?? []
  if (!hours || Number(hours) > 23 || Number(minutes) > 59) return undefined
  return formatClockTime(Number(hours), Number(minutes))
}
