import type { FabricObject } from 'fabric'
import { sleep } from '@/utils/data/sleep'
import type { Size } from '@/utils/drawing/measure/boxes'

/** A drawing's ground and its objects, the lowest first. */
export interface Painting {
  size: Size
  /** Empty for none. */
  background: string
  objects: readonly FabricObject[]
}

let easel: OffscreenCanvas | undefined

const FRAME_MS = 16
/** What the present frame has gone into hanging stills, in milliseconds. */
let spent = 0

/** No more stills now: the list has to follow the hand, however many rows fly past. */
export const isFrameFull = () => spent >= FRAME_MS

export const nextFrame = () => sleep(FRAME_MS)

/**
 * Puts a painting on a canvas that only shows it. Drawn on directly, each canvas in view would be copied
 * again with every frame where no graphics card keeps it.
 */
export function hangStill(still: HTMLCanvasElement, painting: Painting, scale: number): void {
  const started = performance.now()
  if (!spent) void nextFrame().then(() => (spent = 0))
  easel ??= new OffscreenCanvas(1, 1)
  drawStill(easel, painting, scale)
  still.width = easel.width
  still.height = easel.height
  still.getContext('bitmaprenderer')!.transferFromImageBitmap(easel.transferToImageBitmap())
  spent += performance.now() - started
}

/** Gives the picture's memory back at once. */
export function takeStillDown(still: HTMLCanvasElement): void {
  still.getContext('bitmaprenderer')!.transferFromImageBitmap(null)
  still.remove()
}

/** Draws a cell that nobody is editing on a plain surface, `scale` pixels to the drawing unit. */
export function drawStill(
  surface: HTMLCanvasElement | OffscreenCanvas,
  { size, background, objects }: Painting,
  scale: number,
): void {
  surface.width = size.width * scale
  surface.height = size.height * scale
  // The library draws on both kinds.
  const ctx = surface.getContext('2d') as CanvasRenderingContext2D
  ctx.scale(scale, scale)
  // A surface off screen inherits its direction from nothing, and the library would set it on an element.
  ctx.direction = 'ltr'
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
