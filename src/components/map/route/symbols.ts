import type { MapContext } from '../context'
import { tintablePin } from './tintablePin'

/** The pictures are sharp on dense screens, and on others after they are scaled down. */
const PIXEL_RATIO = 2

type Draw = (canvas: OffscreenCanvasRenderingContext2D) => void

const disc = (radius: number, colour: string): Draw =>
  function fillDisc(canvas) {
    canvas.beginPath()
    canvas.arc(8, 8, radius, 0, 2 * Math.PI)
    canvas.fillStyle = colour
    canvas.fill()
  }

const discs = (...rings: [radius: number, colour: string][]): Draw => {
  const draws = rings.map(([radius, colour]) => disc(radius, colour))
  return (canvas) => draws.forEach((draw) => draw(canvas))
}

/** A line with an arrow head in the direction of travel, on a pale edge that lifts it off dark imagery. */
const arrowLine = (colour: string): Draw =>
  function drawArrowLine(canvas) {
    const head = new Path2D('M26.5 3.2 L35 7.5 L26.5 11.8 L28.6 7.5 Z')
    canvas.fillStyle = 'rgb(255 255 255 / 75%)'
    canvas.fillRect(0, 5.6, 60, 3.8)
    canvas.strokeStyle = 'rgb(255 255 255 / 75%)'
    canvas.lineWidth = 1.6
    canvas.stroke(head)
    canvas.fillStyle = colour
    canvas.fillRect(0, 6.3, 60, 2.4)
    canvas.fill(head)
  }

const PICTURES: Record<string, { width: number; height: number; draw: Draw }> = {
  trackpoint_circle: { width: 16, height: 16, draw: discs([5.5, '#111'], [4.2, '#fff']) },
  waypoint_circle: { width: 16, height: 16, draw: discs([8, '#111'], [6.8, '#fff'], [3, '#111']) },
  arrow_line_red: { width: 60, height: 15, draw: arrowLine('#d81e1e') },
  arrow_line_blue: { width: 60, height: 15, draw: arrowLine('#1457d9') },
}

/** Gives the map the pictures that its layers name. */
export function symbols(context: MapContext): void {
  const { map } = context
  const images = Object.entries(PICTURES).map(([name, { width, height, draw }]) => {
    const canvas = new OffscreenCanvas(width * PIXEL_RATIO, height * PIXEL_RATIO).getContext('2d')!
    canvas.scale(PIXEL_RATIO, PIXEL_RATIO)
    draw(canvas)
    return [name, canvas.getImageData(0, 0, width * PIXEL_RATIO, height * PIXEL_RATIO)] as const
  })
  const pin = tintablePin(22 * PIXEL_RATIO, 32 * PIXEL_RATIO)
  context.onStyle(() => {
    if (!map.hasImage('vl_marker')) map.addImage('vl_marker', pin, { pixelRatio: PIXEL_RATIO, sdf: true })
    for (const [name, image] of images)
      if (!map.hasImage(name)) map.addImage(name, image, { pixelRatio: PIXEL_RATIO })
  })
}
