import { FabricObject } from 'fabric'
import { printedMarkup, type Picture } from '../pictures'

/** A part of a picture, in the picture's own units. */
export interface Cutout {
  x: number
  y: number
  width: number
  height: number
}

/** A picture as an object on a canvas: drawn by the browser, printed as vectors where it has them. */
export class PictureShape extends FabricObject {
  static override type = 'Picture'
  readonly picture: Picture
  private readonly cutout: Cutout

  constructor(picture: Picture, options: Partial<FabricObject> = {}, cutout?: Cutout) {
    const shown = cutout ?? { x: 0, y: 0, width: picture.width, height: picture.height }
    super({ strokeWidth: 0, width: shown.width, height: shown.height, ...options })
    this.picture = picture
    this.cutout = shown
  }

  override _render(ctx: CanvasRenderingContext2D): void {
    const { x, y, width, height } = this.cutout
    ctx.drawImage(this.picture.image, x, y, width, height, -width / 2, -height / 2, width, height)
  }

  override toSVG(): string {
    const { x, y, width, height } = this.cutout
    const { picture } = this
    const { viewBox, content } = printedMarkup(picture)
    const [left = 0, top = 0] = viewBox.split(' ').map(Number)
    return (
      `<g ${this.getSvgTransform(false)}>\n<svg x="${-width / 2}" y="${-height / 2}" width="${width}" ` +
      `height="${height}" viewBox="${left + x} ${top + y} ${width} ${height}">${content}</svg>\n</g>\n`
    )
  }
}
