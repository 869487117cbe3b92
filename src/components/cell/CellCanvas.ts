import { Canvas, Textbox, util, type FabricObject, type Point } from 'fabric'
import { CANVAS_SCALE } from '@/constants'
import type { Size } from '@/utils/drawing/measure/boxes'

type Found = ReturnType<Canvas['searchPossibleTargets']>

/** The surface on which a drawing is edited, `CANVAS_SCALE` pixels to the drawing unit. */
export class CellCanvas extends Canvas {
  constructor(element: HTMLCanvasElement, { width, height }: Size, selectsSeveral: boolean) {
    // At its size from the start: each change of it would have the page laid out once more.
    element.width = width * CANVAS_SCALE
    element.height = height * CANVAS_SCALE
    super(element, {
      // The page's own menu event opens ours; other buttons than the first don't draw.
      stopContextMenu: false,
      fireRightClick: false,
      fireMiddleClick: false,
      preserveObjectStacking: true,
      perPixelTargetFind: true,
      targetFindTolerance: 5 * CANVAS_SCALE,
      enableRetinaScaling: true,
      renderOnAddRemove: false,
      selection: selectsSeveral,
      selectionColor: 'rgba(76, 199, 255, 0.15)',
      selectionBorderColor: 'rgb(76, 199, 255)',
    })
    this.setZoom(CANVAS_SCALE)
  }

  fit({ width, height }: Size): void {
    const size = { width: width * CANVAS_SCALE, height: height * CANVAS_SCALE }
    const pixels = Math.floor(size.width * this.getRetinaScaling())
    const fits = this.width === size.width && this.height === size.height
    if (!fits || this.lowerCanvasEl.width !== pixels) this.setDimensions(size)
  }

  /** Icons and texts are taken by their gaps too, such as between two words, where nothing else lies. */
  override searchPossibleTargets(objects: FabricObject[], pointer: Point): Found {
    const found = super.searchPossibleTargets(objects, pointer)
    if (found.target || super.searchPossibleTargets(this.getObjects(), pointer).target) return found
    this.perPixelTargetFind = false
    const compact = objects.filter(
      (object) => object.kind === 'Icon' || object.kind === 'Sign' || isAmongLetters(object, pointer),
    )
    const around = super.searchPossibleTargets(compact, pointer)
    this.perPixelTargetFind = true
    return around
  }
}

/** A text's box may be much wider than its lines. */
function isAmongLetters(object: FabricObject, pointer: Point): boolean {
  if (!(object instanceof Textbox)) return false
  const { x } = pointer.transform(util.invertTransform(object.calcTransformMatrix()))
  return Math.abs(x) <= object.calcTextWidth() / 2
}
