import { StaticCanvas, type FabricObject } from 'fabric'
import { CANVAS_SCALE } from '../../constants'
import type { Route, Waypoint } from '../../model/types'
import type { CellKind } from '../../utils/tulip/frame'
import { cellFontsReady } from './fonts'
import { layersOf } from './paint/layers'
import { sceneOf, type Scene } from './scene'

/** A cell drawn without a row. */
export interface DrawnCell {
  /** SVG of twice the cell's size in drawing units. */
  svg(): string
  /** PNG data URL, `scale` pixels to the drawing unit. */
  png(scale?: number): string
}

/** Draws a waypoint's cell off screen, for print and exports: no row needs to be in view, or to exist. */
export async function drawCell(
  route: Route,
  waypoint: Waypoint,
  kind: CellKind,
  layoutAssistant = true,
): Promise<DrawnCell> {
  const scene = sceneOf(route, waypoint, kind, layoutAssistant)
  const objects = await paintScene(scene)
  return { svg: () => sceneSvg(scene, objects), png: (scale) => scenePng(scene, objects, scale) }
}

/** Every object of the drawing, the lowest first. */
async function paintScene(scene: Scene): Promise<FabricObject[]> {
  await cellFontsReady()
  return (await Promise.all(layersOf(scene).map((layer) => layer.paint()))).flat()
}

function sceneSvg({ size: { width, height }, background }: Scene, objects: FabricObject[]): string {
  const ground = background && `<rect width="${width}" height="${height}" fill="${background}"/>`
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" ` +
    `width="${width * CANVAS_SCALE}" height="${height * CANVAS_SCALE}" viewBox="0 0 ${width} ${height}">\n` +
    `${ground}${objects.map((object) => object.toSVG()).join('')}</svg>`
  )
}

function scenePng({ size, background }: Scene, objects: FabricObject[], scale = CANVAS_SCALE): string {
  const canvas = new StaticCanvas(undefined, {
    width: size.width * scale,
    height: size.height * scale,
    backgroundColor: background,
    enableRetinaScaling: false,
    renderOnAddRemove: false,
  })
  canvas.setZoom(scale)
  canvas.add(...objects)
  canvas.renderAll()
  const png = canvas.getElement().toDataURL('image/png')
  canvas.remove(...objects)
  void canvas.dispose()
  return png
}
