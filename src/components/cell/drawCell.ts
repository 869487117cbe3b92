import { CANVAS_SCALE } from '@/constants'
import type { Route, Waypoint } from '@/model/types'
import type { CellKind } from '@/utils/drawing/tulip/frame'
import { cellFontsReady } from './fonts'
import { layersOf } from './render/layers'
import { sceneOf } from './scene'
import { drawStill, type Painting } from './still'

/** A cell drawn without a row. */
export interface DrawnCell {
  /** SVG of twice the cell's size in drawing units. */
  svg(): string
  /** PNG data URL, `scale` pixels to the drawing unit. */
  png(scale?: number): string
}

/** Draws a waypoint's cell off screen, for print and exports: no row needs to be in view, or to exist. */
export async function drawCell(route: Route, waypoint: Waypoint, kind: CellKind): Promise<DrawnCell> {
  await cellFontsReady()
  const scene = { ...sceneOf(route, waypoint, kind), isForPrint: true }
  const objects = (await Promise.all(layersOf(scene).map((layer) => layer.render()))).flat()
  const painting = { size: scene.size, background: scene.background, objects }
  return { svg: () => svgOf(painting), png: (scale) => pngOf(painting, scale) }
}

function svgOf({ size: { width, height }, background, objects }: Painting): string {
  const ground = background && `<rect width="${width}" height="${height}" fill="${background}"/>`
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" ` +
    `width="${width * CANVAS_SCALE}" height="${height * CANVAS_SCALE}" viewBox="0 0 ${width} ${height}">\n` +
    `${ground}${objects.map((object) => object.toSVG()).join('')}</svg>`
  )
}

/** One for all pictures, and in main memory: an export draws a thousand of them and reads each back. */
let surface: HTMLCanvasElement | undefined

function pngOf(painting: Painting, scale = CANVAS_SCALE): string {
  if (!surface) {
    surface = document.createElement('canvas')
    surface.getContext('2d', { willReadFrequently: true })
  }
  drawStill(surface, painting, scale)
  return surface.toDataURL('image/png')
}
