/*
 * Takes the user from a finding to the place where the lacking thing is set. `followWarning` tries
 * the day's fields and the limits first, then a cell of the table, and otherwise selects the
 * waypoint and shows its row. Some types then go on to a header field in the roadbook or to an
 * icon's dialog. The lookup tables map a finding's type to its field, icon or cell; a type in none
 * of them ends at the waypoint.
 */
import type { RowIcon } from '@/utils/controls/waypointIcons'
import { collectWaypointIcons, isFinishIcon, meaningOf } from '@/utils/controls/waypointIcons'
import type { ProgramStore } from '@/stores'
import type { ItineraryRow } from '@/types/itinerary'
import type { EditedColumn } from '@/utils/itinerary/cellEdits'

/** Something that the itinerary lacks. */
export interface ItineraryFinding {
  message: string
  type?: string
  /** `t_uuid` */
  waypointId?: string
  rowId?: string
}

/** Selects a waypoint and shows it in the roadbook and on the map. */
export function showWaypoint(store: ProgramStore, uuid: string): void {
  const index = store.state.roadbook.revisions.indexOf(uuid)
  // A uuid that the route does not have leaves selection and scrolling as they are.
  if (index < 0) return
  store.commit('waypointSelected', index)
  store.commit('scrollRoadbookTo', index)
  store.commit('scrollMapTo', index)
}

/** What the pane offers to those who follow a finding. */
export interface ItineraryFields {
  focusDay(field: 'date' | 'start' | 'offset'): void
  editLimit(limit: 'cutOff' | 'lateness'): void
  /**
   * True ends the search in `followWarning`; false sends it on to the waypoint.
   */
  showRow(fits: (row: ItineraryRow) => boolean, column?: EditedColumn): boolean
  /** Takes the pane off the roadbook. */
  uncoverRoadbook(): Promise<void>
}

const HEADER_FIELDS: Partial<Record<string, string>> = {
  section_without_time: 'Time Allowed',
  tc_start_name_not_set: 'TC Start Name',
  tc_end_name_not_set: 'TC Finish Name',
  stage_name_not_set: 'Special Stage Name',
  day_not_set: 'Day',
}

/** The field of a section header, in the roadbook. */
function focusHeaderField(uuid: string, label: string): void {
  const row = document.querySelector(`.waypoint[data-uuid="${CSS.escape(uuid)}"]`)
  const field = row?.parentElement?.querySelector<HTMLInputElement>(`[aria-label="${label}"]`)
  field?.scrollIntoView({ block: 'center', behavior: 'instant' })
  // The field has just been centred, and a plain focus could scroll it again.
  field?.focus({ preventScroll: true })
  field?.select()
}

const opensZone = (icon: RowIcon): boolean => {
  const { names } = meaningOf(icon)
  return icon.type === 'sn' || icon.type === 'dt' || names.has('neutralization') || names.has('dt')
}
const TIMED_ICONS: Partial<Record<string, (icon: RowIcon) => boolean>> = {
  stage_without_time: isFinishIcon,
  zone_without_duration: opensZone,
}

/** The dialog in which the icon's time is set; it opens over the pane. */
function openProperties(store: ProgramStore, uuid: string, fits: (icon: RowIcon) => boolean): void {
  const { roadbook, revisions } = store.state.roadbook
  const waypoint = roadbook.waypoints[revisions.indexOf(uuid)]
  const icon = waypoint && collectWaypointIcons(waypoint).find(fits)
  if (!icon) return
  // An icon without options gets empty ones on a copy, so the icon itself is not altered.
  const obj = icon.options ? icon : { ...icon, options: {} }
  store.commit('showPropertiesPane', { t_uuid: uuid, obj, css: { left: '40%', top: '30%' } })
}

const CELLS: Partial<Record<string, [column: EditedColumn, fits: (row: ItineraryRow) => boolean]>> = {
  no_average_speed: ['speed', ({ isSpeedEditable }) => isSpeedEditable === true],
  max_time_not_set: ['max', ({ rowType }) => rowType === 'dss'],
  target_time_not_set: [
    'target',
    ({ rowType, targetTimeFixed }) => rowType === 'control' && !targetTimeFixed,
  ],
}

/** Leads to the place where something that is missing can be set, or at least to its waypoint. */
export function followWarning(store: ProgramStore, finding: ItineraryFinding, fields: ItineraryFields): void {
  const { type = '', waypointId: uuid = '', rowId } = finding
  if (type === 'stage_date_not_set') return fields.focusDay('date')
  if (type === 'stage_start_time_not_set') return fields.focusDay('start')
  if (type === 'car_start') return fields.focusDay('offset')
  if (type === 'cutoff_not_set') return fields.editLimit('cutOff')
  if (type === 'max_lateness_not_set') return fields.editLimit('lateness')

  const [column, fits] = CELLS[type] ?? []
  const isOfWaypoint = (row: ItineraryRow) => row.waypointId === uuid
  // For `max_time_not_set` this wants a row of the waypoint with the type `dss`. If no such row
  // can be shown, the steps below lead to the waypoint instead.
  if (fits && fields.showRow((row) => isOfWaypoint(row) && fits(row), column)) return
  if (uuid) showWaypoint(store, uuid)
  // A row's id is more exact than its waypoint and wins when both are given.
  if (rowId || uuid) fields.showRow((row) => (rowId ? row.id === rowId : isOfWaypoint(row)))

  const label = HEADER_FIELDS[type]
  // The pane has to be off the roadbook before the field is scrolled to and focused, hence the
  // wait.
  if (label) void fields.uncoverRoadbook().then(() => focusHeaderField(uuid, label))
  const timed = TIMED_ICONS[type]
  if (timed) openProperties(store, uuid, timed)
}
