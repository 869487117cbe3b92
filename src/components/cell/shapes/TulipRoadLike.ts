import type { Mark } from '@/utils/drawing/tulip/marks'
import type { RoadPart } from '@/utils/drawing/tulip/roads'
import { MarksShape } from './MarksShape'

/** A road or one half of the track: bent by its points, never moved as a whole. */
export class TulipRoadLike extends MarksShape {
  static override type = 'Road'

  constructor(part: RoadPart, marks: readonly Mark[]) {
    super(marks, {
      part,
      hasBorders: false,
      lockMovementX: true,
      lockMovementY: true,
      hoverCursor: 'pointer',
      controls: {},
    })
  }
}
