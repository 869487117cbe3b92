import type { LayeredElement } from '@/model/elements'
import type { Route, Waypoint } from '@/model/types'
import { CONTROL_ICON_LABELS } from './controlIconLabels'
import { SPEED_ICONS, type SpeedIcon } from './speedIcons'

/** A danger label; the first group marks the global family, the second holds the level. */
const DANGER_LABEL = /^(Global )?Danger Level ([123])$/

/** What names a waypoint: its icons. An empty record gives a name without labels. */
export type NamedWaypoint = Partial<Pick<Waypoint, 'waypointIcon' | 'notes' | 'tulip'>>

/** The event code before every waypoint name of one roadbook, so that a device keeps them together. */
export function resolveWaypointPrefix(route: Pick<Route, 'name' | 'settings'>): string {
  return route.settings.waypointPrefix ?? roadbookPrefix(route.name)
}

/** "Cross Country Rally Sample" gives CCRS, "Tundra" gives TUN. */
export function roadbookPrefix(name: string | undefined): string {
  const words = (name ?? '').split(/[^A-Za-z0-9]+/).filter(Boolean)
  const [first] = words
  const code =
    words.length === 1
      ? first!.slice(0, 3)
      : words
          .map((word) => word[0])
          .join('')
          .slice(0, 4)
  return code.toUpperCase()
}

/** The waypoint's number as exported: at least three digits. */
export function waypointNumber(waypoint: Pick<Waypoint, 't_ordinal'>): string {
  return String(waypoint.t_ordinal ?? 0).padStart(3, '0')
}

/** "CCRS 007 - Start Speed Limit 50": code, number, and the controls that stand at the waypoint. */
export function composeWaypointName(waypoint: NamedWaypoint, number: string, prefix = ''): string {
  const ids = collectIconIds(waypoint)
  const labels = collapseDangerLevels(ids.flatMap((id) => CONTROL_ICON_LABELS.get(id) ?? []))
  const speeds = ids.flatMap((id) => SPEED_ICONS.get(id) ?? [])
  const numbered = prefix ? `${prefix} ${number}` : number
  const parts = withSpeeds(labels, speeds)
  return parts.length ? `${numbered} - ${parts.join(' ')}` : numbered
}

/** A zone that names a speed limit takes the figures of the signs beside it. */
function withSpeeds(labels: string[], speeds: SpeedIcon[]): string[] {
  const zone = labels.findIndex((label) => /speed limit$/i.test(label))
  if (zone < 0) return [...labels, ...speeds.map((speed) => speed.label)]
  return labels.toSpliced(zone + 1, 0, ...speeds.map((speed) => speed.value))
}

/** The waypoint icon first, then the notes', then the tulip's, each once. */
function collectIconIds(waypoint: NamedWaypoint): string[] {
  const drawn = (elements: LayeredElement[] = []) =>
    elements.map((element) => (element.type === 'Icon' ? element.id : undefined))
  const ids = [
    waypoint.waypointIcon?.id,
    ...drawn(waypoint.notes?.elements),
    ...drawn(waypoint.tulip?.elements),
  ]
  return [...new Set(ids.filter((id) => id !== undefined && id !== ''))] as string[]
}

/** Of several danger levels only the highest is worth reading. */
export function collapseDangerLevels(labels: string[]): string[] {
  const level = (label: string) => Number(DANGER_LABEL.exec(label)?.[2] ?? 0)
  const highest = Math.max(0, ...labels.map(level))
  const kept = labels.findIndex((label) => level(label) === highest)
  return highest ? labels.filter((label, index) => !level(label) || index === kept) : labels
}
