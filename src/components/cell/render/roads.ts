/*
 * Turns the track and the side roads of a tulip into canvas objects. Both renderers get their
 * marks from roadMarks, which picks the mark builder by element type and part, and wrap them in
 * shapes that cannot be dragged.
 */
import type { FabricObject } from 'fabric'
import type { RoadElement, TrackElement } from '@/model/elements'
import type { RoadPart } from '@/utils/drawing/tulip/roads'
import type { Mark } from '@/utils/drawing/tulip/marks'
import { highlightMarks, sideRoadMarks, trackInMarks, trackOutMarks } from '@/utils/drawing/tulip/trackMarks'
import type { Scene } from '../scene'
import { TulipRoadLike } from '../shapes/TulipRoadLike'
import { MarksShape } from '../shapes/MarksShape'

/** The marks of one line of a tulip. */
export function roadMarks(element: TrackElement | RoadElement, part: RoadPart, scene: Scene): Mark[] {
  // The part is not looked at for a road, whose marks also depend on the scene's track.
  if (element.type === 'Road') return sideRoadMarks(element, scene.track, scene.look)
  return part === 'track-in' ? trackInMarks(element, scene.look) : trackOutMarks(element, scene.look)
}

/** The highlight, the way in and the way out, in this order. */
export function renderTrack(track: TrackElement, scene: Scene): FabricObject[] {
  const highlight = highlightMarks(track, scene.look)
  // The highlight ignores the pointer, so clicks pass through it.
  return [
    ...(highlight.length ? [new MarksShape(highlight, { selectable: false, evented: false })] : []),
    new TulipRoadLike('track-in', roadMarks(track, 'track-in', scene)),
    new TulipRoadLike('track-out', roadMarks(track, 'track-out', scene)),
  ]
}

export function renderRoad(road: RoadElement, scene: Scene): FabricObject[] {
  const marks = roadMarks(road, 'road', scene)
  // A road without marks gives no object, whereas both halves of a track are made in any case.
  return marks.length ? [new TulipRoadLike('road', marks)] : []
}
