import { isControlPoint } from '@/model/controlPoint'
import { signMeaning } from '@/model/icons/meaning'
import type { Route, Waypoint } from '@/model/types'
import { degreesAndMinutes } from '@/utils/route/coordinates/coordinateTexts'
import { speakingIcons } from './openrally/iconTags'

export type ErtfDevice = 'legacy' | 'unik4'

/** The codes by tag, with "#" for the whole distance; the first tag that a waypoint carries wins. */
const LEGACY_CODES = {
  ass: 'ASS',
  dss: 'DSS',
  wpn: 'K#N',
  wpm: 'K#M',
  wpc: 'K#C',
  wps: 'K#S',
  wpe: 'K#E',
  dz: 'DZ#',
  fz: 'FZ#',
  wpp: 'K#',
  wpv: 'K#',
  cp: 'CP#',
}

const UNIK4_TYPES = [
  'ass', 'dss', 'wpv', 'wpn', 'wpm', 'wpc', 'wps', 'wpe', 'dz', 'fz', 'dn', 'fn', 'dt', 'ft', 'cp', 'wpp',
] // prettier-ignore

/**
 * Tells whether an icon of the waypoint stands for an element. Distance markers stand for no control, and
 * the end of a zone is that of its speed limit.
 */
function tagTest(waypoint: Waypoint): (tag: string) => boolean {
  const { names } = signMeaning(
    speakingIcons(waypoint)
      .flatMap(({ gpx_tags }) => gpx_tags ?? [])
      .join(),
  )
  return (tag) => names.has(tag) || (tag === 'fz' && names.has('endofzone'))
}

const decimalComma = (value: number, decimals: number) => value.toFixed(decimals).replace('.', ',')
const odometer = (waypoint: Waypoint) => Math.trunc(Math.round((waypoint.t_distance ?? 0) * 1e6) / 1e3)

/** Degrees, "X", minutes and the hemisphere. */
export function toErtf(value: number, positive: string, negative: string): string {
  const { degrees, minutes } = degreesAndMinutes(value)
  return `${degrees}X${decimalComma(minutes, 3)};${value > 0 ? positive : negative}`
}

function serializeLegacy(route: Route): string {
  return lines(route, (waypoint) => {
    const carries = tagTest(waypoint)
    const [, code] = Object.entries(LEGACY_CODES).find(([tag]) => carries(tag)) ?? []
    if (!code) return undefined
    const distance = String(Math.trunc(waypoint.t_distance ?? 0))
    const position = [toErtf(waypoint.lat, 'N', 'S'), toErtf(waypoint.lon, 'E', 'W')]
    return [code.replace('#', distance), ...position, odometer(waypoint)]
  })
}

function serializeUnik4(route: Route): string {
  const header = 'Name;Type;Latitude;Longitude;Odometer\n'
  // Controls that stand in the notes have no number of their own: they count on from the last one.
  let last = route.waypoints.findLast(({ t_controlOrdinal }) => t_controlOrdinal)?.t_controlOrdinal ?? 0
  return (
    header +
    lines(route, (waypoint) => {
      const type = UNIK4_TYPES.find(tagTest(waypoint))
      if (!type) return undefined
      const name = `WPT${waypoint.t_controlOrdinal ?? ++last}`
      const position = [decimalComma(waypoint.lat, 5), decimalComma(waypoint.lon, 5)]
      return [name, type.toUpperCase(), ...position, odometer(waypoint)]
    })
  )
}

function lines(route: Route, fields: (waypoint: Waypoint) => (string | number)[] | undefined): string {
  return route.waypoints
    .filter((waypoint) => isControlPoint(waypoint))
    .flatMap((waypoint) => fields(waypoint)?.join(';') ?? [])
    .map((line) => `${line}\n`)
    .join('')
}

/** The control points of a roadbook as a text for tracking devices. */
export function serialize(route: Route, device: ErtfDevice = 'legacy'): string {
  return device === 'unik4' ? serializeUnik4(route) : serializeLegacy(route)
}
