import { CoordFormat, type Waypoint } from '@/model/types'

/** Without sign, to a thousandth of a minute. Rounding the minutes alone would give 60 of them. */
export function degreesAndMinutes(value: number): { degrees: number; minutes: number } {
  const thousandths = Math.round(Math.abs(value) * 60_000)
  return { degrees: Math.floor(thousandths / 60_000), minutes: (thousandths % 60_000) / 1000 }
}

/** Writes one coordinate: decimal degrees with a sign, or degrees and minutes with a letter. */
function coordToString(value: number, positive: string, negative: string, format?: CoordFormat): string {
  if (format === CoordFormat.decimal_degrees) return `${value.toFixed(5)}°`
  const { degrees, minutes } = degreesAndMinutes(value)
  return `${degrees}°${minutes.toFixed(3).padStart(6, '0')}'${value < 0 ? negative : positive}`
}

export const latToString = (value: number, format?: CoordFormat) => coordToString(value, 'N', 'S', format)

export const lonToString = (value: number, format?: CoordFormat) => coordToString(value, 'E', 'W', format)

/** A position on two lines; empty where there is none. */
export function coordsToString(position?: Pick<Waypoint, 'lat' | 'lon'>, format?: CoordFormat): string {
  return position ? `${latToString(position.lat, format)}\n${lonToString(position.lon, format)}` : ''
}
