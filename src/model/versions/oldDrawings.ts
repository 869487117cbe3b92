import { arrange } from '@/utils/notesLayout/arrange'
import { convertToText } from '@/utils/textConversion/convertToText'
import type { LineElement, Point } from '@/model/elements'
import type { IconCatalogue } from '@/model/icons/iconIndex'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { Format, WaypointIcon } from '@/model/types'
import type { OldIcon, OldLine, OldNotes, OldRoad, Tulip2, Waypoint1 } from './older'

/** Version 1 measured a tulip's roads from further up. */
const ROAD_SHIFT = 40
/** Where icons and lines lie when the track has no start of its own. */
const UNPLACED_OFFSET: Point = { x: 7.5, y: 11 }
const ICON_WIDTH = 64

/** Icons that version 1 drew under the track, by their legacy ids. */
const FORCE_Z_BELOW_TRACK: readonly (number | undefined)[] = [
  605, 24, 613, 615, 8, 606, 614, 602, 216, 600, 604, 89, 601, 11, 608, 609,
]

function shiftRoad(road: OldRoad, startBy: number): OldRoad {
  const shifted = { ...road }
  if (shifted.startY !== undefined) shifted.startY += startBy
  for (const y of ['y1', 'y2', 'y3'] as const) if (shifted[y] !== undefined) shifted[y] += ROAD_SHIFT
  return shifted
}

function copyIcon(icon: IconRecord | undefined): Partial<WaypointIcon> {
  return { ...icon, ...(icon?.options && { options: { ...icon.options } }) }
}

type Placed<K extends 'icons' | 'trayIcons' | 'freeLines'> = NonNullable<Waypoint1[K]>[number]

/** Takes a waypoint's tulip, notes and control marker over from version 1. */
export class OldDrawings {
  readonly tulip: Required<Tulip2>
  readonly notes: Required<Pick<OldNotes, 'icons' | 'texts' | 'lines'>> = { icons: [], texts: [], lines: [] }
  waypointIcon: Partial<WaypointIcon> | undefined
  private readonly offset: Point
  private nextZ = 0

  constructor(
    old: Waypoint1,
    format: Format,
    private readonly icons: IconCatalogue,
  ) {
    const { td = {}, roads = [], freeLines = [], description } = old
    const isPlaced = td.startX !== undefined || td.startY !== undefined
    this.offset = isPlaced ? { x: 0, y: 0 } : UNPLACED_OFFSET
    this.tulip = {
      track: shiftRoad(td, -ROAD_SHIFT),
      roads: roads.map((road) => shiftRoad(road, ROAD_SHIFT)),
      icons: [],
      lines: freeLines.flatMap((line) => this.line(line)),
      texts: [],
    }
    old.icons?.forEach((icon) => this.addTulipIcon(icon))
    old.trayIcons?.forEach((icon) => this.addNotesIcon(icon))
    if (old.waypointIcon) this.waypointIcon = copyIcon(icons.iconsByLegacyId.get(old.waypointIcon))
    if (description) {
      this.setValue(/^:(\d+)/.exec(description)?.[1])
      this.notes.texts.push({ text: description })
    }
    arrange(this.notes.icons, this.notes.texts, format, true)
    this.stack()
  }

  private iconOf({ index }: { index?: number }): IconRecord {
    return this.icons.iconsByLegacyId.get(index!) ?? this.icons.MISSING_ICON
  }

  private line({ points, lineType, lineColor }: Placed<'freeLines'>): OldLine[] {
    if (!points) return []
    const path = points.map(({ x, y }, index) => [index ? 'L' : 'M', x + this.offset.x, y + this.offset.y])
    const strokeWidth = lineType === 'pencil' ? 2 : 6
    return [{ path: path as LineElement['path'], strokeWidth, stroke: lineColor, strokeLineCap: 'round' }]
  }

  private addTulipIcon(old: Placed<'icons'>): void {
    const icon = this.iconOf(old)
    if (icon.position === 'wpm') {
      this.waypointIcon = copyIcon(icon)
      return
    }
    if (icon.set_wpt_icon) this.waypointIcon = copyIcon(this.icons.findById(icon.set_wpt_icon))
    const at = { x: (old.x ?? 0) + this.offset.x, y: (old.y ?? 0) + this.offset.y }
    if (icon.convert_to) {
      const { type: _type, position, backgroundColor: _color, ...fields } = icon
      const place = position === 'tsd' ? { x: icon.template?.x, y: icon.template?.y } : at
      this.tulip.texts.push(convertToText({ ...fields, ...place, eId: '' }))
      return
    }
    const drawn: OldIcon = { ...icon, ...at, w: ICON_WIDTH * (old.scale || 1), angle: old.angle }
    if (FORCE_Z_BELOW_TRACK.includes(icon.legacy_id)) drawn.z = this.nextZ++
    this.tulip.icons.push(drawn)
  }

  private addNotesIcon(old: Placed<'trayIcons'>): void {
    const icon = this.iconOf(old)
    if (icon.position === 'wpm') this.waypointIcon = copyIcon(icon)
    else this.notes.icons.push({ ...old, ...icon })
  }

  /** A description such as ":15" held the minutes of a stop, or the radius at which a control opens. */
  private setValue(digits: string | undefined): void {
    if (!digits) return
    const value = Number(digits)
    if (this.waypointIcon) {
      const { options } = this.waypointIcon
      if (options?.open) options.open = value
      else if (options?.time) options.time = value * 60
      return
    }
    for (const icon of [...this.tulip.icons, ...this.notes.icons])
      if (icon.gpx_tags?.includes('stop')) icon.gpx_tags = `<stop>${value}</stop>`
  }

  private stack(): void {
    const { tulip, notes } = this
    for (const element of [tulip.track, ...tulip.roads, ...tulip.icons, ...tulip.lines])
      element.z ??= this.nextZ++
    ;[...notes.icons, ...notes.texts].forEach((element, index) => (element.z ??= index))
  }
}
