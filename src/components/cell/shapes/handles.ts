import {
  Control,
  controlsUtils,
  util,
  type InteractiveFabricObject,
  type TransformActionHandler,
} from 'fabric'
import { snapAngle } from '@/utils/drawing/edits/moveElement'

type HandleHit = Parameters<Control['calcCornerCoords']>

/** How far around a handle the pointer still takes it. Lengths here are half pixels of the page. */
const REACH = 6

/** A handle that is larger to the hand than to the eye. */
export class Handle extends Control {
  override calcCornerCoords(...[angle, size, ...rest]: HandleHit): ReturnType<Control['calcCornerCoords']> {
    return super.calcCornerCoords(angle, size + 2 * REACH, ...rest)
  }
}

/** Sides that are shorter than this have room for the handles at their ends alone. */
const ROOM_FOR_MIDDLE = 64

/** A handle in the middle of a side, which changes width or height alone. */
class SideHandle extends Handle {
  override getVisibility(object: InteractiveFabricObject, key: string): boolean {
    const side = this.x ? object.getScaledHeight() : object.getScaledWidth()
    return super.getVisibility(object, key) && side * (object.canvas?.getZoom() ?? 1) >= ROOM_FOR_MIDDLE
  }

  override shouldActivate(...args: Parameters<Control['shouldActivate']>): boolean {
    return this.getVisibility(args[1], args[0]) && super.shouldActivate(...args)
  }
}

/** Turns an object, which holds for a moment at every eighth of the way around. */
const turn: TransformActionHandler = (event, transform, x, y) => {
  const turned = controlsUtils.rotationWithSnapping(event, transform, x, y)
  transform.target.rotate(snapAngle(transform.target.angle))
  return turned
}

const ROTATION_REACH = 30
const ROTATION_DOT = 14

/** It stands off its object, often over another one, which is taken from right beside the dot. */
class RotationHandle extends Handle {
  override shouldActivate(...args: Parameters<Control['shouldActivate']>): boolean {
    const [key, { canvas, oCoords }, pointer] = args
    const dot = oCoords[key]
    if (!canvas || !dot || !super.shouldActivate(...args)) return false
    if (pointer.distanceFrom(dot) <= ROTATION_DOT / 2) return true
    const others = canvas.getObjects().filter((object) => object !== args[1])
    return !canvas.searchPossibleTargets(others, util.sendPointToPlane(pointer, canvas.viewportTransform))
      .target
  }
}

function rotationHandle(y: number): Handle {
  return new RotationHandle({
    x: 0,
    y,
    offsetY: y < 0 ? -ROTATION_REACH : ROTATION_REACH,
    sizeX: ROTATION_DOT,
    sizeY: ROTATION_DOT,
    withConnection: true,
    actionName: 'rotate',
    actionHandler: turn,
    cursorStyleHandler: controlsUtils.rotationStyleHandler,
  })
}

const { ml, mr, mt, mb, tl, tr, bl, br } = controlsUtils.createObjectDefaultControls()
const width = controlsUtils.createResizeControls()

// The later ones are taken first where several lie under the pointer.
const corners = { tl: new Handle(tl), tr: new Handle(tr), bl: new Handle(bl), br: new Handle(br) }
/** One at the foot too: the upper one may lie off the cell. */
const rotation = { mtr: rotationHandle(-0.5), bottomRotate: rotationHandle(0.5) }

export const objectHandles: Record<string, Control> = {
  ml: new SideHandle(ml),
  mr: new SideHandle(mr),
  mb: new SideHandle(mb),
  mt: new SideHandle(mt),
  ...corners,
  ...rotation,
}

/** The side handles of a text change the width in which its lines break. */
export const textHandles: Record<string, Control> = {
  ...corners,
  ml: new Handle(width.ml),
  mr: new Handle(width.mr),
  ...rotation,
}
