import type { TrackElement } from '@/model/elements'
import { trackOf } from '@/model/trackTypes'
import type { Route, Waypoint } from '@/model/types'
import { notesPlaces, type NotesContext } from '@/utils/drawing/notesLayout/notesPlaces'
import { tulipRoom } from '@/utils/drawing/tulipRoom'
import type { Size } from '@/utils/drawing/measure/boxes'
import { cellSize, type CellKind } from '@/utils/drawing/tulip/frame'
import { trackColorOf, type TulipLook } from '@/utils/drawing/tulip/trackMarks'
import { neighbourEntry } from '@/utils/route/neighbourEntry'

/** A cell's drawing with everything that its look depends on. */
export interface Scene extends NotesContext {
  size: Size
  track?: TrackElement
  look: TulipLook
  iconAssets: Readonly<Record<string, string>>
  /** Colour behind the drawing; empty for none. */
  background: string
  /** For print and files, which show no hints to the author. */
  isForPrint?: boolean
}

const DEFAULT_TICK_ANGLE = 135

export function sceneOf(route: Route, waypoint: Waypoint, kind: CellKind): Scene {
  const { settings, current_style: format } = route
  const elements = waypoint[kind]?.elements ?? []
  const showTick = settings.showDistanceTickMark || waypoint.showDistanceTickMark
  return {
    kind,
    format,
    settings,
    waypoint,
    elements,
    next: route.waypoints[neighbourEntry(route.waypoints, waypoint.waypointid, 1)],
    size: cellSize(kind, format),
    track: trackOf(waypoint[kind]),
    look: {
      format,
      headingChange: waypoint.t_headingChange ?? 0,
      trackColor: trackColorOf(settings),
      defaultTrackType: settings.defaultTrackType,
      room: tulipRoom(waypoint, format),
      tickAngle: showTick ? waypoint.distanceTickMarkAngle || DEFAULT_TICK_ANGLE : undefined,
    },
    iconAssets: route.iconAssets ?? {},
    background: kind === 'tulip' && format === 'road_rally' && waypoint.t_ss ? 'lightgrey' : '',
  }
}

/** True for an element that is shown clear of the row's own boxes, and not where it is stored. */
export function isPlacedElsewhere(scene: Scene, eId: string): boolean {
  const { texts, icons } = notesPlaces(scene)
  const text = texts.get(eId)
  const stored = text && scene.elements.find((element) => element.eId === eId)
  return icons.has(eId) || Boolean(stored && (stored.x !== text.x || stored.y !== text.y))
}
