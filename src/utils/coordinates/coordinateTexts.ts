import { CoordFormat, type Waypoint } from '@/model/types'

/** Writes one coordinate: decimal degrees with a sign, or degrees and minutes with a letter. */
export function coordToString(
  value: number,
  positive: string,
  negative: string,
  format?: CoordFormat,
): string {
  if (format === CoordFormat.decimal_degrees) return `${value.toFixed(5)}°`
  // Rounded as a whole: rounding the minutes alone would give 60 of them.
  const thousandths = Math.round(Math.abs(value) * 60_000)
  const degrees = Math.floor(thousandths / 60_000)
  const minutes = ((thousandths % 60_000) / 1000).toFixed(3).padStart(6, '0')
  return `${degrees}°${minutes}'${value < 0 ? negative : positive}`
}

export const latToString = (value: number, format?: CoordFormat) => coordToString(value, 'N', 'S', format)

export const lonToString = (value: number, format?: CoordFormat) => coordToString(value, 'E', 'W', format)

/** A position on two lines; empty where there is none. */
export function coordsToString(position?: Pick<Waypoint, 'lat' | 'lon'>, format?: CoordFormat): string {
  return position ? `${latToString(position.lat, format)}\n${lonToString(position.lon, format)}` : ''
}
