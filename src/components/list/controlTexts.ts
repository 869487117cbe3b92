import type { IconOptions } from '@/model/icons/iconRecord'

function minutesAndSeconds(seconds: number, minuteDigits: number): string {
  const whole = Math.round(seconds)
  const minutes = String(Math.floor(whole / 60)).padStart(minuteDigits, '0')
  return `${minutes}:${String(whole % 60).padStart(2, '0')}`
}

/** What a control asks of the crew's device: "1000-90" metres, or how long it holds the crew. */
export function controlDetails({ open, clear, time }: IconOptions = {}): string {
  if (open || clear) return [open, clear].filter(Boolean).join('-')
  return time ? minutesAndSeconds(time, 1) : ''
}

export function neutralisationTime({ time }: IconOptions = {}): string {
  return time ? minutesAndSeconds(time, 2) : ''
}
