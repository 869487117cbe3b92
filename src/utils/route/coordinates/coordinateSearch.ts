/*
 * Turns a typed position into one map feature, or into an empty list. The query is cut into two
 * parts, each is parsed into a signed number with an optional axis, and the axes then settle which
 * is latitude and which is longitude. A part that does not parse, a wrong count or a value out of
 * range ends in null.
 */
import type { CoordFormat } from '@/model/types'
import { latToString, lonToString } from './coordinateTexts'

const NUMBER = String.raw`\d+(?:\.\d+)?`
/** Degrees, minutes, seconds, each with or without its mark, and a letter. */
const COMPONENT = new RegExp(
  String.raw`^([+-])?\s*(${NUMBER})\s*[°d]?` +
    String.raw`(?:\s*(${NUMBER})\s*['′m]?(?:\s*(${NUMBER})\s*(?:"|″|''|s)?)?)?` +
    String.raw`\s*([NSEWnsew])?$`,
)
const TWO_NUMBERS = new RegExp(String.raw`^([+-]?${NUMBER})\s+([+-]?${NUMBER})$`)
/**
 * The lazy start cuts after the first letter that has white space behind it, so "40°42.888'N
 * 74°00.359'W" falls into its two halves.
 */
const AFTER_LETTER = /^(.*?[NSEW])\s+(.*)$/is

interface Component {
  value: number
  axis?: 'lat' | 'lon'
}

function splitQuery(text: string): string[] {
  if (text.includes(',')) return text.split(',')
  const parts = AFTER_LETTER.exec(text) ?? TWO_NUMBERS.exec(text)
  return parts ? parts.slice(1) : []
}

function parseComponent(text: string): Component | null {
  const found = COMPONENT.exec(text.trim())
  if (!found) return null
  const [, sign, degrees, minutes = 0, seconds = 0, given] = found
  const letter = given?.toUpperCase()
  const size = Number(degrees) + Number(minutes) / 60 + Number(seconds) / 3600
  // A minus and a southern or western letter do not cancel out: "-10 S" is -10, not 10.
  const isNegative = sign === '-' || letter === 'S' || letter === 'W'
  const axis = letter && (letter === 'N' || letter === 'S' ? 'lat' : 'lon')
  return { value: isNegative ? -size : size, ...(axis && { axis }) }
}

/** Reads a position as users type it: decimal, with minutes or with seconds; null for anything else. */
export function parseCoordinateSearch(query: string): { lat: number; lon: number } | null {
  const parts = splitQuery(query.trim())
  const components = parts.map(parseComponent)
  const [first, second] = components
  // The count is checked on its own because the destructuring ignores further parts: "40,7, -74,0"
  // gives four.
  if (parts.length !== 2 || !first || !second) return null

  const found: { lat?: number; lon?: number } = {}
  // Lettered parts take their axis first, so that in "74.00598W, 40.7148" the bare number gets the
  // latitude that is left. "40N, 41N" writes lat twice and leaves lon undefined.
  for (const { value, axis } of [first, second]) if (axis) found[axis] = value
  for (const { value, axis } of [first, second])
    if (!axis) found[found.lat === undefined ? 'lat' : 'lon'] = value
  const { lat, lon } = found
  if (lat === undefined || lon === undefined) return null
  return Math.abs(lat) <= 90 && Math.abs(lon) <= 180 ? { lat, lon } : null
}

function formatCoordinateResultLabel(lat: number, lon: number, format?: CoordFormat): string {
  return `Go to ${latToString(lat, format)}, ${lonToString(lon, format)}`
}

/** What the map's search offers for a typed position: one place, or none. */
export function buildCoordinateGeocoderFeatures(query: string, format?: CoordFormat) {
  const position = parseCoordinateSearch(query)
  if (!position) return []
  const { lat, lon } = position
  const label = formatCoordinateResultLabel(lat, lon, format)
  const place: [number, number] = [lon, lat]
  return [
    {
      id: `coordinate.${lat},${lon}`,
      type: 'Feature' as const,
      place_type: ['coordinate'],
      place_name: label,
      text: label,
      center: place,
      geometry: { type: 'Point' as const, coordinates: place },
      properties: {},
    },
  ]
}
