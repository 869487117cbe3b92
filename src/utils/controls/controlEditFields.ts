/*
 * Finds out from an icon which safety data fields keep the name and the place typed for its
 * control, and whether the icon needs properties for the itinerary. The first entry of KINDS that
 * fits by type or by tag supplies the fields; no icon, a text or an icon of no kind gives null.
 */
import type { LayeredElement } from '@/model/elements'
import type { WaypointSafetyData } from '@/model/safety/types'
import type { Format } from '@/model/types'
import type { FIARowType } from '@/types/itinerary'
import { getEventType } from '../itinerary/eventType'
import { isFinishIcon, meaningOf, type RowIcon } from './waypointIcons'

/**
 * Keeps just the keys whose values are text, so KINDS cannot name a field of another type. The -?
 * keeps undefined out of the resulting union.
 */
type TextField = {
  [K in keyof WaypointSafetyData]-?: NonNullable<WaypointSafetyData[K]> extends string ? K : never
}[keyof WaypointSafetyData]

/** Where what an author types for a control is kept. */
export interface ControlEditFields {
  rowType: FIARowType
  /** Absent where the control has no identifier of its own. */
  idField?: TextField
  locationField: TextField
}

interface ControlKind extends ControlEditFields {
  tags: readonly string[]
  type?: string
}

/**
 * Order matters: an icon named both 'timecontrol' and 'dss' gets customControlId, not the stage
 * start's field. Types are written in lower case because the icon's type is lowered before it is
 * compared.
 */
const KINDS: readonly ControlKind[] = [
  {
    tags: ['timecontrol', 'ft'],
    type: 'ft',
    rowType: 'control',
    idField: 'customControlId',
    locationField: 'customLocation',
  },
  {
    tags: ['dss'],
    type: 'dss',
    rowType: 'dss',
    idField: 'dssCustomControlId',
    locationField: 'dssCustomLocation',
  },
  { tags: ['ass'], type: 'ass', rowType: 'ass', locationField: 'postNameASS' },
  { tags: ['neutralization'], type: 'sn', rowType: 'neutralization', locationField: 'postNameNZ' },
  { tags: ['dt'], type: 'dt', rowType: 'depart-transfer', locationField: 'postNameDT' },
  { tags: ['fuel', 'refuel'], rowType: 'refuel', locationField: 'postNameRefuel' },
  { tags: ['assistance'], rowType: 'remote-service', locationField: 'postNameRemoteService' },
]

export function controlEditFields(icon: LayeredElement | RowIcon | undefined): ControlEditFields | null {
  if (!icon || icon.type === 'Text') return null
  const placed = icon as RowIcon
  const type = placed.type?.toLowerCase()
  const { names } = meaningOf(placed)
  // Without the check for undefined, an icon that has no type would equal the missing type of the
  // refuel entry and be taken for a refuel.
  const kind = KINDS.find(
    ({ tags, type: own }) => (own !== undefined && own === type) || tags.some((tag) => names.has(tag)),
  )
  if (!kind) return null
  const { rowType, idField, locationField } = kind
  return idField ? { rowType, idField, locationField } : { rowType, locationField }
}

/** A road rally's stage finish takes the stage's estimated time, even when its icon came without options. */
export function needsPropertiesForItinerary(
  icon: LayeredElement | RowIcon | undefined,
  format: Format | undefined,
): boolean {
  if (!icon || icon.type === 'Text' || getEventType(format) === 'CrossCountry') return false
  return isFinishIcon(icon as RowIcon)
}
