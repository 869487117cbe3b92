import type { FabricObject } from 'fabric'
import type { Size } from '../../utils/drawing/tulip/frame'

/** A drawing's ground and its objects, the lowest first. */
export interface Painting {
  size: Size
  /** Empty for none. */
  background: string
  objects: readonly FabricObject[]
}

/** Draws a cell that nobody is editing on a plain surface, `scale` pixels to the drawing unit. */
export function drawStill(
  surface: HTMLCanvasElement,
  { size, background, objects }: Painting,
  scale: number,
): void {
  surface.width = size.width * scale
  surface.height = size.height * scale
  const ctx = surface.getContext('2d')!
  ctx.scale(scale, scale)
  if (background) {
    ctx.fillStyle = background
    ctx.fillRect(0, 0, size.width, size.height)
  }
  for (const object of objects) object.render(ctx)
}

/** Objects are replaced by others when they change, so the same ones look the same. */
export function isSamePainting(one: Painting, other: Painting): boolean {
  return (
    one.background === other.background &&
    one.size.width === other.size.width &&
    one.size.height === other.size.height &&
    one.objects.length === other.objects.length &&
    one.objects.every((object, index) => object === other.objects[index])
  )
}
