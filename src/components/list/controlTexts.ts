import type { IconOptions } from '@/model/icons/iconRecord'
import { widthOf } from '@/utils/drawing/measure/textMeasure'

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

const DETAILS_SIZE = 18
/** Between the time at the left of the distance box and the details at its right. */
const DETAILS_GAP = 7

/**
 * Both on one line, as large as they keep apart. The sign of a changed row takes the left half of that line: the time
 * then stands above it.
 */
export function placeDetails(time: string, control: string, isChanged: boolean) {
  const isAbove = isChanged && time !== ''
  const room = isChanged ? 72 : 118 - (time ? DETAILS_GAP : 0)
  const size = Math.min(DETAILS_SIZE, room / widthOf(isChanged ? control : time + control))
  return {
    time,
    control,
    size,
    isAbove,
    timePlace: isAbove ? { x: 8, y: 64, 'font-size': 16 } : { x: 12, y: 83, 'font-size': size },
  }
}
