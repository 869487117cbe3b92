import type { Waypoint } from '@/model/types'
import { ACTION_DEFAULT_LOCATIONS, type ItineraryAction } from '../controls/actions'
import { waypointControlOptions } from '../controls/controlIdentifiers'
import { controlZonesLabel } from '../controls/controlZones'
import { getControlIcon, getRefuelIcon, getRemoteServiceIcon } from '../controls/waypointIcons'

const firstText = (...texts: (string | null | undefined)[]): string => texts.find(Boolean) ?? ''

/** The texts that name the place of one kind of control before any header does. */
function ownLocation(waypoint: Waypoint, action: ItineraryAction | undefined): string {
  const typed = waypoint.safetyData
  switch (action) {
    case 'OpenSS':
    case 'OpenPrologue':
      return typed?.dssCustomLocation ?? ''
    case 'Refuel':
      return typed?.postNameRefuel || withPlace(action, getRefuelIcon(waypoint)?.location)
    case 'RemoteService':
      return typed?.postNameRemoteService || withPlace(action, getRemoteServiceIcon(waypoint)?.location)
    case 'OpenNeutralization':
      return typed?.postNameNZ || ACTION_DEFAULT_LOCATIONS[action]
    case 'OpenTransfer':
      return typed?.postNameDT || ACTION_DEFAULT_LOCATIONS[action]
    case 'CloseSS':
    case 'ClosePrologue':
      return typed?.postNameASS || ACTION_DEFAULT_LOCATIONS[action]
    default:
      return ''
  }
}

function withPlace(action: ItineraryAction, place: string | undefined): string {
  return place ? `${ACTION_DEFAULT_LOCATIONS[action]} ${place}` : ACTION_DEFAULT_LOCATIONS[action]
}

const NAMED_BEFORE_HEADERS: ReadonlySet<ItineraryAction | undefined> = new Set([
  'Service',
  'ServiceOut',
  'TechnicalZone',
  'TechnicalZoneOut',
  'OpenSS',
])

/**
 * The place of a control, without its zones. `fallbackIndex` is the waypoint's position in the route,
 * which names it when nothing else does.
 */
export function getBaseLocationName(
  waypoint: Waypoint,
  fallbackIndex?: number,
  action?: ItineraryAction,
): string {
  const own = waypoint.sectionHeader
  const inForce = waypoint.t_onTheWay ? undefined : waypoint.t_sectionHeader
  const typed = waypoint.safetyData
  return (
    firstText(
      ownLocation(waypoint, action),
      // The first of the three that is there speaks, even when it is empty.
      own?.tcStart ?? inForce?.tcEnd ?? inForce?.tcStart,
      typed?.customLocation,
      typed?.postName,
      getControlIcon(waypoint)?.location,
      waypoint.safetySnapshots?.[0]?.metadata?.postName,
      action && NAMED_BEFORE_HEADERS.has(action) ? ACTION_DEFAULT_LOCATIONS[action] : '',
      own?.tcStart,
      own?.tcEnd,
      own?.sSName,
      inForce?.tcEnd,
      inForce?.tcStart,
      inForce?.sSName,
      action && ACTION_DEFAULT_LOCATIONS[action],
    ) ||
    (fallbackIndex === undefined
      ? `${waypoint.lat.toFixed(5)}, ${waypoint.lon.toFixed(5)}`
      : `Waypoint ${fallbackIndex + 1}`)
  )
}

/** Whether a control is named in the roadbook's section headers, and so not in the itinerary. */
export function isNamedByHeader(waypoint: Waypoint, action: ItineraryAction): boolean {
  const { sectionHeader: own } = waypoint
  const inForce = waypoint.t_onTheWay ? undefined : waypoint.t_sectionHeader
  return !ownLocation(waypoint, action) && Boolean(own?.tcStart || inForce?.tcEnd || inForce?.tcStart)
}

/** The place as the itinerary prints it: a time control also names the zones that it stands at. */
export function getLocationName(
  waypoint: Waypoint,
  fallbackIndex?: number,
  action?: ItineraryAction,
): string {
  return withControlZones(getBaseLocationName(waypoint, fallbackIndex, action), waypoint, action)
}

function withControlZones(base: string, waypoint: Waypoint, action: ItineraryAction | undefined): string {
  if (action && action !== 'TC' && action !== 'PassageControl') return base
  return [base, controlZonesLabel(waypointControlOptions(waypoint).zones)].filter(Boolean).join(' ')
}
