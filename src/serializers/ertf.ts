import { isControlPoint } from '@/model/controlPoint'
import type { WaypointDrawing } from '@/model/elements'
import type { Route, Waypoint } from '@/model/types'

export type ErtfDevice = 'legacy' | 'unik4'

/** Tag, and the code it gives at a whole distance; the first tag that a waypoint carries wins. */
const LEGACY_CODES: [tag: string, code: (distance: number) => string][] = [
  ['ass', () => 'ASS'],
  ['dss', () => 'DSS'],
  ['wpn', (distance) => `K${distance}N`],
  ['wpm', (distance) => `K${distance}M`],
  ['wpc', (distance) => `K${distance}C`],
  ['wps', (distance) => `K${distance}S`],
  ['wpe', (distance) => `K${distance}E`],
  ['dz', (distance) => `DZ${distance}`],
  ['fz', (distance) => `FZ${distance}`],
  ['wpp', (distance) => `K${distance}`],
  ['wpv', (distance) => `K${distance}`],
  ['cp', (distance) => `CP${distance}`],
]

const UNIK4_TYPES = [
  'ass', 'dss', 'wpv', 'wpn', 'wpm', 'wpc', 'wps', 'wpe', 'dz', 'fz', 'dn', 'fn', 'dt', 'ft', 'cp', 'wpp',
] // prettier-ignore

/** The waypoint's icons as trackers see them: distance markers stand for no control. */
function tagTemplates(waypoint: Waypoint): string[] {
  const drawn = (drawing: WaypointDrawing | undefined) =>
    (drawing?.elements ?? []).flatMap((element) =>
      element.type === 'Icon' && !element.etGroup ? (element.gpx_tags ?? []) : [],
    )
  return [waypoint.waypointIcon?.gpx_tags ?? '', ...drawn(waypoint.tulip), ...drawn(waypoint.notes)]
}

/** Whether an icon of the waypoint stands for that element, by its whole name: assistance is no "ass". */
export function hasTag(waypoint: Waypoint, tag: string): boolean {
  const names = tag === 'fz' ? 'fz|endofzone' : tag
  const element = new RegExp(`<\\s*(?:[a-z]+:)?(?:${names})(?![\\w-])`, 'i')
  return tagTemplates(waypoint).some((template) => element.test(template))
}

const decimalComma = (value: number, decimals: number) => value.toFixed(decimals).replace('.', ',')
const odometer = (waypoint: Waypoint) => Math.trunc(Math.round((waypoint.t_distance ?? 0) * 1e6) / 1e3)

/** Degrees, "X", minutes and the hemisphere. The whole is rounded before it is split. */
export function toErtf(degrees: number, positive: string, negative: string): string {
  const thousandths = Math.round(Math.abs(degrees) * 60_000)
  const minutes = decimalComma((thousandths % 60_000) / 1000, 3)
  return `${Math.floor(thousandths / 60_000)}X${minutes};${degrees > 0 ? positive : negative}`
}

export function serializeLegacy(route: Route): string {
  return lines(route, (waypoint) => {
    const code = LEGACY_CODES.find(([tag]) => hasTag(waypoint, tag))?.[1]
    if (!code) return undefined
    const position = [toErtf(waypoint.lat, 'N', 'S'), toErtf(waypoint.lon, 'E', 'W')]
    return [code(Math.trunc(waypoint.t_distance ?? 0)), ...position, odometer(waypoint)]
  })
}

export function serializeUnik4(route: Route): string {
  const header = 'Name;Type;Latitude;Longitude;Odometer\n'
  return (
    header +
    lines(route, (waypoint) => {
      const type = UNIK4_TYPES.find((tag) => hasTag(waypoint, tag))
      if (!type) return undefined
      const name = `WPT${waypoint.t_controlOrdinal ?? ''}`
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
