import type { LayeredElement } from '@/model/elements'
import { stageNumberOf } from '@/model/sections'
import type { Waypoint } from '@/model/types'
import type { EventType, ItineraryRow } from '@/types/itinerary'
import { countStage } from '../controls/controlIdentifiers'
import { isTakenOver } from '../drawing/cellTexts/controlTexts'

const LABEL = /^ss\s*(\d+(?:[a-z]\b)?)/i
const DISTANCE = /^[\d.,]+\s*(km|mi)\b/i

/**
 * What an author wrote at a stage's start: a line "SS 1", the stage's name, its length. The text that the
 * program keeps there itself only repeats the section header, and is stored as it once was.
 */
export function stageNameFromWaypoint(
  waypoint: Pick<Waypoint, 'notes' | 'tulip' | 'overridenSmartTags'> | undefined,
): { label: string; name: string } | null {
  if (!waypoint) return null
  const elements: LayeredElement[] = [
    ...(waypoint.notes?.elements ?? []),
    ...(waypoint.tulip?.elements ?? []),
  ]
  for (const element of elements) {
    if (element.type !== 'Text' || !element.text) continue
    // A finish on the same row names the stage before.
    if (element.smartTag === 'ass') continue
    if (element.smartTag === 'dss' && !isTakenOver(waypoint, 'dss')) continue
    const lines = element.text.split('\n').flatMap((line) => line.trim() || [])
    const at = lines.findIndex((line) => LABEL.test(line))
    if (at < 0) continue
    const name = lines.slice(at + 1).find((line) => !DISTANCE.test(line)) ?? ''
    return { label: `SS ${LABEL.exec(lines[at]!)![1]}`, name }
  }
  return null
}

/** A road rally prints each stage as one row: its start, with the distance of its finish. */
export function mergeStageRows(
  rows: readonly ItineraryRow[],
  eventType: EventType,
  waypoints: readonly Waypoint[],
): ItineraryRow[] {
  if (eventType === 'CrossCountry') return [...rows]
  const starts = new Set(rows.flatMap(({ rowType, waypointId }) => (rowType === 'dss' ? waypointId : [])))
  const startsByUuid = new Map(
    waypoints.filter(({ t_uuid }) => starts.has(t_uuid)).map((waypoint) => [waypoint.t_uuid, waypoint]),
  )
  const open: ItineraryRow[] = []
  let stages = 0
  return rows.filter((row) => {
    if (row.rowType === 'dss') {
      const waypoint = startsByUuid.get(row.waypointId)
      const number = stageNumberOf(waypoint?.sectionHeader)
      stages = countStage(number, stages)
      const written = stageNameFromWaypoint(waypoint)
      row.controlId = written?.label ?? `SS ${number || stages}`
      row.location = written?.name || waypoint?.sectionHeader?.sSName || row.location
      open.push(row)
    }
    const start = row.rowType === 'ass' ? open.pop() : undefined
    if (!start) return true
    if (start.ssDistanceKm === null) {
      start.ssDistanceKm = row.ssDistanceKm
      start.ssDistanceParenthesized = row.ssDistanceParenthesized
    }
    start.t_mergedStage = true
    start.t_finishWpId = row.waypointId
    start.t_finishDue = row.firstBikeDue
    return false
  })
}
