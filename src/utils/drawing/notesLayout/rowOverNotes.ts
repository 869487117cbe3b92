import { getCapCoordReserved, notesWidthFor } from '../../../formatGeometry'
import type { Format, RouteSettings, Waypoint } from '../../../model/types'
import { CELL_HEIGHT } from '../tulip/frame'
import { boxAround, type Box } from './boxes'

/** The part of the notes cell that a layout may use, and what lies over it. */
export interface NotesRoom {
  area: Box
  taken: Box[]
}

const FRAME = 7
const MARGIN = 3
/** Left and right of a full row of icons. */
const SIDE = 2.5
/** Of a road sign's picture: it is as wide as this, and stands in the middle of a square one. */
const SIGN = { width: 104, height: 52, inset: 80, y: 30 }

/** The cell without anything over it. */
export function emptyRoom(format: Format): NotesRoom {
  const bottom = CELL_HEIGHT - (getCapCoordReserved(format) || MARGIN)
  return { area: { left: SIDE, top: MARGIN, right: notesWidthFor(format) - SIDE, bottom }, taken: [] }
}

/** Where a road sign stands in the notes. */
export function signBox(format: Format): Box {
  return boxAround({ x: notesWidthFor(format) - SIGN.inset, y: SIGN.y }, SIGN.width, SIGN.height)
}

/**
 * What a row prints over its notes, in the places that its foreground has for them. The strip of
 * heading and coordinates at the foot of a cross-country row stays free in any case.
 */
export function notesRoom(waypoint: Waypoint, settings: RouteSettings, format: Format): NotesRoom {
  const { area, taken } = emptyRoom(format)
  if (waypoint.notes.sign) taken.push(signBox(format))
  if (format === 'road_rally') {
    if (waypoint.showCoordinates) taken.push({ left: 106, top: 87, right: 199, bottom: 135 })
    if (waypoint.showSignalStrength) taken.push({ left: 74, top: 106, right: 104, bottom: 135 })
    return { area, taken }
  }
  const { t_danger3, t_dz, t_fz, t_midZone, t_controlOrdinal } = waypoint
  const hasSides = Boolean(t_danger3 || t_dz || t_fz || t_midZone)
  const hasFoot = Boolean(t_danger3 || t_fz)
  if (settings.showControlPointOrdinals && t_controlOrdinal !== undefined) {
    const showCoords = format === 'cross_country' && (waypoint.showCoordinates ?? settings.showCoordinates)
    const x = notesWidthFor(format) - 17 - (hasSides ? 5 : 0)
    taken.push(boxAround({ x, y: 116 - (showCoords ? 25 : hasFoot ? 5 : 0) }, 36))
  }
  return {
    area: {
      ...area,
      top: t_danger3 || t_dz ? FRAME : area.top,
      right: area.right - (hasSides ? FRAME - SIDE : 0),
      bottom: hasFoot ? Math.min(area.bottom, CELL_HEIGHT - FRAME) : area.bottom,
    },
    taken,
  }
}

/**
 * The same where authors arrange their notes themselves: the foot of a cross-country row is theirs
 * too, but for the boxes that stand there.
 */
export function openNotesRoom(waypoint: Waypoint, settings: RouteSettings, format: Format): NotesRoom {
  const { area, taken } = notesRoom(waypoint, settings, format)
  if (format !== 'cross_country') return { area, taken }
  const { t_cap, showHeading, showCoordinates, t_danger3, t_fz } = waypoint
  const foot = { top: 110, bottom: CELL_HEIGHT }
  if (t_cap !== -1 && (showHeading ?? settings.showHeadings)) taken.push({ left: 0, right: 55, ...foot })
  if (showCoordinates ?? settings.showCoordinates)
    taken.push({ left: 120, right: notesWidthFor(format), ...foot })
  return { area: { ...area, bottom: CELL_HEIGHT - (t_danger3 || t_fz ? FRAME : MARGIN) }, taken }
}
