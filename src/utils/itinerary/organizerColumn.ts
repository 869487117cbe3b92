import type { Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { coordsToString } from '../route/coordinates/coordinateTexts'
import { headingText } from '../route/distanceTexts'
import { neutralisationAt, paceOf } from './estimates'
import { firstDueAt, speedAt, type StageFacts } from './stageFacts'
import { speedUnitLabelUpper } from './unitLabels'

/** What the column tells a marshal about a waypoint. */
export interface OrganizerColumn {
  isStageStart: boolean
  /** When the first vehicle is due, or the stage starts; null where that cannot be told. */
  time: string | null
  speed?: { header: string; text: string; isEditable: boolean }
  cap: string
  coordinates: string[]
  isInStage: boolean
}

/** The itinerary's row that sets the speed at a waypoint: where a stage starts, it is the stage's. */
export function speedRowOf({ rows }: StageFacts, uuid: string): ItineraryRow | undefined {
  const own = rows.filter(({ waypointId, isSpeedEditable }) => waypointId === uuid && isSpeedEditable)
  return own.find(({ rowType }) => rowType === 'dss') ?? own[0]
}

function speedBox(uuid: string, facts: StageFacts): OrganizerColumn['speed'] {
  const { waypoints, current_style, settings } = facts.route
  const zone = neutralisationAt(waypoints, uuid, paceOf(facts.route))
  if (zone) return { header: 'NEUTRAL', text: `${Math.round(zone.minutes)} MIN`, isEditable: false }
  // A road rally sets times, and its speeds follow from them.
  if (current_style === 'road_rally' || !speedRowOf(facts, uuid)) return undefined
  return {
    header: 'AVG SPEED',
    text: `${speedAt(uuid, facts)}${speedUnitLabelUpper(settings.units)}`,
    isEditable: true,
  }
}

export function organizerColumn(waypoint: Waypoint, facts: StageFacts): OrganizerColumn {
  const { t_uuid, t_ss } = waypoint
  return {
    isStageStart: t_uuid === facts.firstShown,
    time: firstDueAt(t_uuid, facts),
    speed: speedBox(t_uuid, facts),
    cap: headingText(waypoint),
    coordinates: coordsToString(waypoint, facts.route.settings.coordFormat).split('\n'),
    isInStage: Boolean(t_ss),
  }
}
