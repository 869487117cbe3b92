import tzLookup from '@photostructure/tz-lookup'
import { isValidTimeZone, utcOffsetMinutes } from '../data/timeZones'
import { formatMinutesToTime } from './clockTexts'

const RADIANS = Math.PI / 180
const MINUTES_PER_DAY = 24 * 60
/** Julian date of noon on 1 January 2000. */
const J2000 = 2451545

/** Sunrise and sunset in minutes past local midnight, where the sun rises and sets that day. */
export type DaylightWindow =
  | { sunrise: number; sunset: number; daylightMinutes: number }
  | { sunrise: 'midnight-sun' | 'polar-night'; sunset: 'midnight-sun' | 'polar-night' }

/** As printed. */
export interface DaylightFigures {
  sunrise: string
  sunset: string
}

const isPosition = (lat: number, lng: number): boolean => Math.abs(lat) <= 90 && Math.abs(lng) <= 180

function julianDay(isoDate: string): number | null {
  const [, ...parts] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(isoDate.trim()) ?? []
  const [year = 0, month = 0, day = 0] = parts.map(Number)
  if (month < 1 || month > 12 || day < 1 || day > 31) return null
  return Date.UTC(year, month - 1, day) / 86_400_000 + 2440588
}

/** The sunrise equation. The offset is that of the event's clocks. */
export function daylightWindow(
  isoDate: string,
  lat: number,
  lng: number,
  utcOffset = 0,
): DaylightWindow | null {
  const day = julianDay(isoDate)
  if (day === null || !isPosition(lat, lng)) return null

  const sin = (degrees: number): number => Math.sin(degrees * RADIANS)
  const solarTime = day - J2000 - lng / 360
  const anomaly = (357.5291 + 0.98560028 * solarTime) % 360
  const centre = 1.9148 * sin(anomaly) + 0.02 * sin(2 * anomaly) + 0.0003 * sin(3 * anomaly)
  const longitude = (anomaly + centre + 180 + 102.9372) % 360
  const transit = J2000 + solarTime + 0.0053 * sin(anomaly) - 0.0069 * sin(2 * longitude)
  const sinDeclination = sin(longitude) * sin(23.4397)
  const cosDeclination = Math.cos(Math.asin(sinDeclination))
  // The sun's upper edge stands on the horizon, lifted by refraction.
  const cosHourAngle = (sin(-0.833) - sin(lat) * sinDeclination) / (Math.cos(lat * RADIANS) * cosDeclination)
  if (cosHourAngle < -1) return { sunrise: 'midnight-sun', sunset: 'midnight-sun' }
  if (cosHourAngle > 1) return { sunrise: 'polar-night', sunset: 'polar-night' }

  const hourAngle = Math.acos(cosHourAngle) / RADIANS
  const localMinutes = (julian: number): number =>
    Math.round((((julian + 0.5) % 1) * MINUTES_PER_DAY + utcOffset + 2 * MINUTES_PER_DAY) % MINUTES_PER_DAY)
  return {
    sunrise: localMinutes(transit - hourAngle / 360),
    sunset: localMinutes(transit + hourAngle / 360),
    daylightMinutes: Math.round(hourAngle * 8),
  }
}

function figure(value: number | 'midnight-sun' | 'polar-night'): string {
  if (typeof value === 'number') return formatMinutesToTime(value)
  return value === 'midnight-sun' ? 'no sunset' : 'no sunrise'
}

export function daylightFigures(window: DaylightWindow | null): DaylightFigures {
  return window
    ? { sunrise: figure(window.sunrise), sunset: figure(window.sunset) }
    : { sunrise: '', sunset: '' }
}

/** The IANA name of the zone at a position; null where this computer doesn't know it. */
export function routeTimeZone(lat: number, lng: number): string | null {
  if (!isPosition(lat, lng)) return null
  const zone = tzLookup(lat, lng)
  return isValidTimeZone(zone) ? zone : null
}

/** Sunrise and sunset by the clocks of a zone. */
export function itineraryDaylight(
  isoDate: string,
  lat: number,
  lng: number,
  zone: string | null,
): DaylightFigures | null {
  const offset = utcOffsetMinutes(zone, isoDate)
  const window = offset === null ? null : daylightWindow(isoDate, lat, lng, offset)
  return window && daylightFigures(window)
}
