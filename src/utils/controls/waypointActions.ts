import type { Waypoint } from '@/model/types'
import type { EventType } from '@/types/itinerary'
import {
  ACTION_LABELS,
  isZoneEnd,
  matchGpxTag,
  ROW_ACTIONS,
  SMARTTAG_TO_ACTION,
  type ItineraryAction,
} from './actions'
import {
  collectWaypointIcons,
  isNeutralizationStart,
  isServiceZone,
  meaningOf,
  type IconBearer,
  type RowIcon,
} from './waypointIcons'

/** What the actions are read from: the icons, and the zone flags that the recalculation derives. */
export type ActionBearer = IconBearer & Pick<Waypoint, 't_dn' | 't_fn'>

const smartTagAction = (icon: RowIcon): ItineraryAction | undefined =>
  icon.smartTag && SMARTTAG_TO_ACTION[icon.smartTag]

const NONE: readonly ItineraryAction[] = ['None']

/** Everything a waypoint means: zone openings first, then services, then the icons in their order. */
export function getWaypointActions(waypoint: ActionBearer): readonly ItineraryAction[] {
  const icons = collectWaypointIcons(waypoint)
  if (!icons.length && !waypoint.t_dn && !waypoint.t_fn) return NONE

  const opensTransfer = icons.some((icon) => icon.type === 'dt' || meaningOf(icon).dt)
  const opensNeutralization =
    (!opensTransfer && waypoint.t_dn === true) ||
    icons.some((icon) => icon.type === 'sn' || meaningOf(icon).dn || isNeutralizationStart(icon))

  const actions = new Set<ItineraryAction>()
  // A stage finish on a waypoint that opens a zone belongs to the zone: the stage closes there anyway.
  const add = (action: ItineraryAction | null | undefined): void => {
    if (action && !(action === 'CloseSS' && (opensTransfer || opensNeutralization))) actions.add(action)
  }
  if (opensNeutralization) add('OpenNeutralization')
  if (opensTransfer) add('OpenTransfer')
  if (icons.some((icon) => meaningOf(icon).assistance || isServiceZone(icon))) add('Service')
  const tagged = icons.map(smartTagAction)
  for (const action of tagged) if (action !== 'Service' || !tagged.includes('RemoteService')) add(action)
  for (const icon of icons) add(matchGpxTag(icon.gpx_tags))
  for (const icon of icons) {
    if (icon.type === 'fn' || meaningOf(icon).fn) add('CloseNeutralization')
    if (icon.type === 'ft' || meaningOf(icon).ft) add('CloseTransfer')
  }
  // The flag stands at the end of either zone.
  if (waypoint.t_fn === true && !actions.has('CloseTransfer')) add('CloseNeutralization')
  return actions.size ? [...actions] : NONE
}

/** Service parks belong to road rallies; in cross country their icon means a remote service. */
export function forDisciplineActions(
  actions: readonly ItineraryAction[],
  eventType: EventType,
): readonly ItineraryAction[] {
  if (eventType !== 'CrossCountry' || !actions.includes('Service')) return actions
  return [...new Set(actions.map((action) => (action === 'Service' ? 'RemoteService' : action)))]
}

type RowBearer = ActionBearer & Partial<Pick<Waypoint, 'show'>>

const makesRow = (action: ItineraryAction): boolean => ROW_ACTIONS.includes(action)

const isShown = (waypoint: RowBearer): boolean => waypoint.show !== false

export function producesItineraryRow(waypoint: RowBearer | undefined): boolean {
  return waypoint !== undefined && isShown(waypoint) && getWaypointActions(waypoint).some(makesRow)
}

/** The actions that make rows, the leading one first. The end of a zone only stands for itself. */
export function itineraryRowActions(
  waypoint: RowBearer | undefined,
  eventType: EventType,
): readonly ItineraryAction[] {
  if (!waypoint || !isShown(waypoint)) return []
  const actions = forDisciplineActions(getWaypointActions(waypoint), eventType)
  return ROW_ACTIONS.filter((action) => actions.includes(action)).filter(
    (action, index) => index === 0 || !isZoneEnd(action),
  )
}

/** The author's names for a waypoint's controls: "Time Control + Finish Neutralization". */
export function describeWaypointControls(
  waypoint: ActionBearer,
  translate: (label: string) => string = (label) => label,
): string {
  const labels = getWaypointActions(waypoint).flatMap((action) => ACTION_LABELS[action] ?? [])
  return [...new Set(labels.map((label) => translate(label)))].join(' + ')
}
