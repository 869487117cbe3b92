import { CoordFormat } from '../../model/types'

interface Position {
  lat: number | string
  lon: number | string
}

/** Writes one coordinate: decimal degrees with a sign, or degrees and minutes with a letter. */
export function coordToString(
  value: number,
  positive = 'N',
  negative = 'S',
  html = true,
  format?: CoordFormat,
): string {
  const degreeMark = html ? '&deg;' : '°'
  if (format === CoordFormat.decimal_degrees) return value.toFixed(5) + degreeMark
  // Rounded as a whole: rounding the minutes alone would give 60 of them.
  const thousandths = Math.round(Math.abs(value) * 60_000)
  const degrees = Math.floor(thousandths / 60_000)
  const minutes = ((thousandths % 60_000) / 1000).toFixed(3).padStart(6, '0')
  return `${degrees}${degreeMark}${minutes}${html ? '&#39;' : "'"}${value < 0 ? negative : positive}`
}

export const latToString = (value: number, format?: CoordFormat, html = true): string =>
  coordToString(value, 'N', 'S', html, format)

export const lonToString = (value: number, format?: CoordFormat, html = true): string =>
  coordToString(value, 'E', 'W', html, format)

/** A position on two lines. */
export function coordsToString(
  position: Position | null | undefined,
  format?: CoordFormat,
  html = true,
): string {
  if (!position) return ''
  const lines = [
    latToString(Number(position.lat), format, html),
    lonToString(Number(position.lon), format, html),
  ]
  return lines.join(html ? '<br/>' : '\n')
}
