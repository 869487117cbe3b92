export interface Size {
  width: number
  height: number
}

export interface Place {
  left: number
  top: number
}

/** The part of the window that the editor fills, in window pixels. */
export type Room = Place & Size

export const MARGIN = 10
const GAP_TO_ROADBOOK = 12
const POPUP_RISE = 200

/** A place given as a number of pixels, as "120px" or as a share of the window such as "40%". */
function toPixels(length: number | string | undefined, whole: number): number {
  const value = typeof length === 'number' ? length : Number.parseFloat(length ?? '')
  if (!Number.isFinite(value)) return 0
  return typeof length === 'string' && length.trim().endsWith('%') ? (value / 100) * whole : value
}

export function centre(room: Room, frame: Size, isPopup = false): Place {
  return {
    left: room.left + (room.width - frame.width) / 2,
    top: Math.max(room.top, room.top + (room.height - frame.height) / 2 - (isPopup ? POPUP_RISE : 0)),
  }
}

/** The edge that the roadbook turns to the map: its left one, or its right one in Arabic. */
export type RoadbookEdge = { left: number } | { right: number }

/** Where a properties pane opens: at the place asked for, or beside the roadbook. */
export function placeProperties(
  room: Room,
  frame: Size,
  wanted: { left?: number | string; top?: number | string } = {},
  /** When the pane is to open beside it. */
  roadbook?: RoadbookEdge,
): Place {
  const mostLeft = room.left + room.width - frame.width - MARGIN
  let left = Math.trunc(toPixels(wanted.left, room.width))
  if (roadbook)
    left =
      'left' in roadbook ? roadbook.left - frame.width - GAP_TO_ROADBOOK : roadbook.right + GAP_TO_ROADBOOK
  const lowest = room.top + room.height - frame.height - MARGIN
  return {
    left: Math.max(room.left + MARGIN, Math.min(left, mostLeft)),
    top: Math.max(room.top, Math.min(toPixels(wanted.top, room.height), lowest)),
  }
}

/** Pulls a frame that was moved just far enough back to be reached by its title bar. */
export function clampIntoView(place: Place, room: Room, frame: Size): Place {
  const visible = Math.max(120, frame.width * 0.25)
  const mostLeft = Math.max(MARGIN, room.width - visible)
  const mostTop = Math.max(MARGIN, room.height - 40)
  return {
    left: Math.max(room.left + 130 - frame.width, Math.min(place.left, room.left + mostLeft)),
    top: Math.max(room.top, Math.min(place.top, room.top + mostTop)),
  }
}
