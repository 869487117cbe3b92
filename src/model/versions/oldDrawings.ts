/*
 * Takes the drawings of a version 1 waypoint apart and rebuilds them as the tulip, the notes and
 * the control marker of version 2. Legacy icon numbers are looked up in the catalogue, whose
 * records are copied before this code writes to them, since later waypoints look up the same ones.
 * takeOverDrawings settles the offset, sorts the tulip's icons, picks the marker and applies the
 * description, and builds the tulip last. The steps share the icon objects and change them in
 * place, so values and layers set on the way reach the result.
 */
import type { IconElement, LineElement, Point, TextElement } from '@/model/elements'
import type { IconLibrary } from '@/model/icons/iconLibrary'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { Format, WaypointIcon } from '@/model/types'
import { convertToText } from '@/utils/drawing/cellTexts/convertToText'
import { arrangeImported } from '@/utils/drawing/notesLayout/arranged'
import { emptyRoom } from '@/utils/drawing/notesLayout/rowOverNotes'
import type { OldIcon, OldLine, OldRoad, OldText, Tulip2, Waypoint1 } from './older'

/** Version 1 measured a tulip's roads from further up. */
const ROAD_SHIFT = 40
/** Where icons and lines lie when the track has no start of its own. */
const UNPLACED_OFFSET: Point = { x: 7.5, y: 11 }
const ICON_WIDTH = 64

/** Icons that version 1 drew under the track, by their legacy ids. */
const FORCE_Z_BELOW_TRACK = new Set([
  605, 24, 613, 615, 8, 606, 614, 602, 216, 600, 604, 89, 601, 11, 608, 609,
])

/** The placeholder for an unknown icon keeps its number: a later version may know it. */
function recordOf(legacyId: number | undefined, { iconsByLegacyId, MISSING_ICON }: IconLibrary): IconRecord {
  return iconsByLegacyId.get(legacyId!) ?? { ...MISSING_ICON, legacy_id: legacyId }
}

function copyIcon(icon: Partial<IconRecord>): Partial<WaypointIcon> {
  // The options are copied too, because readValue writes to them; a shallow copy would change the
  // catalogue's record for every later waypoint.
  return { ...icon, ...(icon.options && { options: { ...icon.options } }) }
}

/**
 * Moves the start by its own amount and the other points by 40. For the track startBy is -40, so a
 * startY of 100 becomes 60 while a y3 of 10 becomes 50.
 */
function shiftRoad(road: OldRoad, startBy: number): OldRoad {
  const shifted = { ...road }
  if (shifted.startY !== undefined) shifted.startY += startBy
  // An absent y stays absent: adding to it would give NaN, which upconvertRoad would take for a
  // coordinate.
  for (const y of ['y1', 'y2', 'y3'] as const) if (shifted[y] !== undefined) shifted[y] += ROAD_SHIFT
  return shifted
}

function linesOf({ freeLines = [] }: Waypoint1, offset: Point): OldLine[] {
  return freeLines.flatMap(({ points, lineType, lineColor }) => {
    if (!points) return []
    // With an offset of 7.5 and 11, the points (0, 0) and (10, 5) become M 7.5 11 and L 17.5 16.
    const path = points.map(({ x, y }, index) => [index ? 'L' : 'M', x + offset.x, y + offset.y])
    const strokeWidth = lineType === 'pencil' ? 2 : 6
    return { path: path as LineElement['path'], strokeWidth, stroke: lineColor, strokeLineCap: 'round' }
  })
}

/** What the icons of a tulip have become: drawn icons, texts, and markers of the waypoint. */
function sortTulipIcons(old: Waypoint1, offset: Point, catalogue: IconLibrary) {
  const icons: OldIcon[] = []
  const texts: OldText[] = []
  const markers: IconRecord[] = []
  for (const { index, x = 0, y = 0, scale, angle } of old.icons ?? []) {
    const record = recordOf(index, catalogue)
    const companion = catalogue.findById(record.set_wpt_icon ?? '')
    const at = { x: x + offset.x, y: y + offset.y }
    if (companion) markers.push(companion)
    // The companion went in first, so an icon that is itself a marker wins over it when the last
    // marker is taken.
    if (record.position === 'wpm') markers.push(record)
    else if (record.convert_to) {
      const place = record.position === 'tsd' ? { x: record.template?.x, y: record.template?.y } : at
      texts.push(convertToText(record, { ...place, eId: '' }))
    } else icons.push({ ...record, ...at, w: ICON_WIDTH * (scale || 1), angle })
  }
  return { icons, texts, markers }
}

function tulipOf(
  old: Waypoint1,
  offset: Point,
  { icons, texts }: { icons: OldIcon[]; texts: OldText[] },
  { iconsByLegacyId }: IconLibrary,
): Tulip2 {
  const track = shiftRoad(old.td ?? {}, -ROAD_SHIFT)
  const roads = (old.roads ?? []).map((road) => shiftRoad(road, ROAD_SHIFT))
  const lines = linesOf(old, offset)
  // A placeholder must be seen.
  const isBelow = ({ legacy_id }: OldIcon) =>
    FORCE_Z_BELOW_TRACK.has(legacy_id!) && iconsByLegacyId.has(legacy_id!)
  const [below, above] = [icons.filter(isBelow), icons.filter((icon) => !isBelow(icon))]
  // The order is the layering: with one icon below and two roads, the icon gets 0, the track 1,
  // the roads 2 and 3.
  stack([...below, track, ...roads, ...above, ...lines])
  return { track, roads, icons, lines, texts }
}

function stack(elements: { z?: number }[]): void {
  // A layer that an element already has is kept.
  elements.forEach((element, index) => (element.z ??= index))
}

/** A description such as ":15" held the minutes of a stop, or the radius at which a control opens. */
function readValue(description: string, marker: Partial<WaypointIcon> | undefined, icons: OldIcon[]): void {
  const digits = /^:(\d+)/.exec(description)?.[1]
  if (!digits) return
  const value = Number(digits)
  // For a marker with a time, ":15" is stored as 900.
  if (marker?.options?.time) marker.options.time = value * 60
  else if (marker?.options?.open) marker.options.open = value
  // Any marker, even one with neither option, keeps the value from reaching the icons.
  if (marker) return
  for (const icon of icons)
    if (icon.gpx_tags?.includes('<stop>'))
      Object.assign(icon, { gpx_tags: '<stop>${time}</stop>', options: { ...icon.options, time: value } })
}

/** Takes a waypoint's tulip, notes and control marker over from version 1. */
export function takeOverDrawings(old: Waypoint1, format: Format, catalogue: IconLibrary) {
  const { td, trayIcons = [], streetSignIcons, description } = old
  const isPlaced = td?.startX !== undefined || td?.startY !== undefined
  const offset = isPlaced ? { x: 0, y: 0 } : UNPLACED_OFFSET
  const { markers, ...drawn } = sortTulipIcons(old, offset, catalogue)

  const tray = trayIcons.map((icon): OldIcon => ({ ...icon, ...recordOf(icon.index, catalogue) }))
  const notesIcons = tray.filter(({ position }) => position !== 'wpm')
  const notesTexts: OldText[] = description ? [{ text: description }] : []
  // The waypoint's own number comes first, then the last marker in the tray, then the last one
  // found in the tulip.
  const marker = old.waypointIcon
    ? recordOf(old.waypointIcon, catalogue)
    : (tray.findLast(({ position }) => position === 'wpm') ?? markers.at(-1))
  const waypointIcon = marker && copyIcon(marker)

  if (description) readValue(description, waypointIcon, [...drawn.icons, ...notesIcons])
  const room = { ...emptyRoom(format), sign: streetSignIcons?.length ? 1 : undefined }
  arrangeImported(notesIcons as IconElement[], notesTexts as TextElement[], format, { room })
  stack([...notesIcons, ...notesTexts])
  const notes = { icons: notesIcons, texts: notesTexts, lines: [] }
  return { tulip: tulipOf(old, offset, drawn, catalogue), notes, waypointIcon }
}
