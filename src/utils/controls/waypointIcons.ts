import { isIcon, type IconElement } from '@/model/elements'
import type { IconOptions } from '@/model/icons/iconRecord'
import { signMeaning, type SignMeaning } from '@/model/icons/meaning'
import type { Waypoint, WaypointIcon } from '@/model/types'
import type { ItineraryAction } from './actions'

/** An icon as it stands on a waypoint: drawn, or the waypoint's own control marker. */
export type RowIcon = IconElement | WaypointIcon

export type IconBearer = Pick<Waypoint, 'tulip' | 'notes' | 'waypointIcon'>

/** Always a service area, whatever their tags say. */
const SERVICE_ZONE_ICON_IDS: ReadonlySet<string | undefined> = new Set([
  '0cc28adf-0d6a-4ced-9e6c-afee347867b7',
  'cbcbeedc-3579-4ebd-aa0f-bb42da3f0acb',
  '5c46c795-1553-436e-8cea-6ca0fedaf241',
  '8014b3a4-96b4-4c8a-adcb-67e4e8eae067',
])

/** Always the start of a neutralisation. */
const NEUTRALIZATION_ICON_IDS: ReadonlySet<string | undefined> = new Set([
  '65f3d599-ea98-4cfd-93de-7487de5f61c8',
  '94967e54-8868-475a-b3d2-a4f8451f9d02',
  'cf7e1fff-352f-44f9-acbe-26ad972698d5',
])

const NO_ICONS: readonly RowIcon[] = []

/** The icons of the tulip, then of the notes, then the waypoint's own. */
export function collectWaypointIcons(waypoint: IconBearer): readonly RowIcon[] {
  const tulip = waypoint.tulip?.elements
  const notes = waypoint.notes?.elements
  const own = waypoint.waypointIcon
  if (!own && !tulip?.some(isIcon) && !notes?.some(isIcon)) return NO_ICONS
  const icons: RowIcon[] = []
  for (const element of tulip ?? []) if (isIcon(element)) icons.push(element)
  for (const element of notes ?? []) if (isIcon(element)) icons.push(element)
  if (own) icons.push(own)
  return icons
}

/** What an icon's tags say. */
export const meaningOf = (icon: Pick<RowIcon, 'gpx_tags'>): SignMeaning => signMeaning(icon.gpx_tags)

/** The finish of a stage, to which a road rally's stage time belongs. */
export const isFinishIcon = (icon: RowIcon): boolean => icon.smartTag === 'ass' || meaningOf(icon).ass

export const isServiceZone = (icon: RowIcon): boolean => SERVICE_ZONE_ICON_IDS.has(icon.id)
export const isNeutralizationStart = (icon: RowIcon): boolean => NEUTRALIZATION_ICON_IDS.has(icon.id)

/** The signs of controls. The first of a waypoint's says what its organiser has typed about the place. */
const CONTROLS = ['tc', 'service', 'assistance', 'serviceout', 'dss', 'ass']

const firstIcon = (waypoint: IconBearer, fits: (icon: RowIcon) => boolean): RowIcon | null =>
  collectWaypointIcons(waypoint).find(fits) ?? null

export function getControlIcon(waypoint: IconBearer): RowIcon | null {
  const icons = collectWaypointIcons(waypoint)
  for (const name of CONTROLS) {
    const control = icons.find((icon) => icon.smartTag === name || meaningOf(icon).names.has(name))
    if (control) return control
  }
  return null
}

const isRefuelling = (icon: RowIcon): boolean =>
  icon.smartTag === 'refuel' ||
  icon.smartTag === 'rz' ||
  meaningOf(icon).fuel ||
  meaningOf(icon).names.has('refuel')

export const getRefuelIcon = (waypoint: IconBearer): RowIcon | null => firstIcon(waypoint, isRefuelling)

/** Whether crews find fuel there, in a zone of the event or at a petrol station. */
export const hasFuel = (waypoint: IconBearer): boolean =>
  collectWaypointIcons(waypoint).some((icon) => icon.smartTag === 'petrol_station' || isRefuelling(icon))

export const getRemoteServiceIcon = (waypoint: IconBearer): RowIcon | null =>
  firstIcon(
    waypoint,
    (icon) => icon.smartTag === 'remote_service' || meaningOf(icon).assistance || isServiceZone(icon),
  )

/** A restart at the end of a neutralisation keeps the stage in one part. */
export const hasRestartIcon = (waypoint: IconBearer): boolean =>
  collectWaypointIcons(waypoint).some(
    (icon) => icon.smartTag === 'stop_for_restart' || meaningOf(icon).restart,
  )

const TIMED_BY: Partial<Record<ItineraryAction, (icon: RowIcon) => boolean>> = {
  OpenNeutralization: (icon) => icon.type?.toLowerCase() === 'sn' || meaningOf(icon).dn,
  OpenTransfer: (icon) => icon.type === 'dt' || meaningOf(icon).dt,
  Stop: (icon) => meaningOf(icon).stop,
}

/** The icon whose `time` says how long a zone or a stop holds the crews. */
export function getIconWithTimeOption(
  waypoint: IconBearer,
  action: ItineraryAction,
): (RowIcon & { options: IconOptions & { time: number } }) | null {
  const fits = TIMED_BY[action]
  if (!fits) return null
  const icon = firstIcon(waypoint, (candidate) => !!candidate.options?.time && fits(candidate))
  return icon as (RowIcon & { options: IconOptions & { time: number } }) | null
}
