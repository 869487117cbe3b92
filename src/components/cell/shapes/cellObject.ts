import { Control, controlsUtils, FabricObject, InteractiveFabricObject } from 'fabric'
import type { ElementKind } from '../../../model/elements'
import type { RoadPart } from '../../../utils/tulip/roads'

/** What an object on a cell's canvas shows. */
export interface CellObjectFields {
  /** The element's `eId`; several objects may show one element. */
  eId?: string
  kind?: ElementKind | 'Sign'
  /** Which line of a tulip it is. */
  part?: RoadPart
}

declare module 'fabric' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- adds the fields to every object
  interface FabricObject extends CellObjectFields {}
}

// A cell redraws in a few milliseconds without the library's bitmap for each object.
FabricObject.ownDefaults.objectCaching = false

/** The frame of a selected object. Lengths are half pixels of the page. */
Object.assign(InteractiveFabricObject.ownDefaults, {
  cornerSize: 14,
  cornerStyle: 'circle',
  cornerColor: 'white',
  cornerStrokeColor: 'red',
  transparentCorners: false,
  borderColor: 'red',
  borderScaleFactor: 2,
  lockScalingFlip: true,
  centeredRotation: true,
  snapAngle: 1,
})

const ROTATION_REACH = 30

/** The usual handles, with one to turn the object at its foot too: the upper one may lie off the cell. */
export function objectControls(): Record<string, Control> {
  const turn = (y: number) =>
    new Control({
      x: 0,
      y,
      offsetY: y < 0 ? -ROTATION_REACH : ROTATION_REACH,
      withConnection: true,
      actionName: 'rotate',
      actionHandler: controlsUtils.rotationWithSnapping,
      cursorStyleHandler: controlsUtils.rotationStyleHandler,
    })
  return { ...controlsUtils.createObjectDefaultControls(), mtr: turn(-0.5), bottomRotate: turn(0.5) }
}

/** The same for texts, whose side handles change the width in which the lines break. */
export function textControls(): Record<string, Control> {
  return { ...objectControls(), ...controlsUtils.createResizeControls() }
}
