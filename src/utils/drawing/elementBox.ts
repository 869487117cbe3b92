import type { LayeredElement, LineElement, Point, TextElement } from '@/model/elements'
import { boxAround, middleOf, sizeOf, turnedSize, type Box, type Size } from './measure/boxes'
import { boxOf, drawnIcon } from './measure/iconBox'
import { heightOf, LINE_HEIGHT, measure, TEXT_SIZE, wrap } from './measure/textMeasure'
import { arrowMarks } from './tulip/arrowMarks'
import { boxAroundMarks } from './tulip/marks'

function boxAroundAll(points: readonly Point[]): Box {
  if (!points.length) return { left: 0, top: 0, right: 0, bottom: 0 }
  const [xs, ys] = [points.map(({ x }) => x), points.map(({ y }) => y)]
  return { left: Math.min(...xs), top: Math.min(...ys), right: Math.max(...xs), bottom: Math.max(...ys) }
}

const isPlaced = ({ x, y }: Point) => Number.isFinite(x + y)

/** What the steps of a stroke's path cover, before it is moved and scaled. */
function boxOfPath({ path }: LineElement): Box {
  return boxAroundAll(
    path.map((step) => ({ x: Number(step.at(-2)), y: Number(step.at(-1)) })).filter(isPlaced),
  )
}

/** The stroke with the place that it has: one that names none lies where its path says. */
export function placedStroke(stroke: LineElement) {
  const { x, y } = middleOf(boxOfPath(stroke))
  const { left = x, top = y, scaleX = 1, scaleY = 1 } = stroke
  return { ...stroke, left, top, scaleX, scaleY }
}

function sizeOfText({ text, width, lineHeight, ...look }: TextElement): Size {
  const fontSize = Number(look.fontSize) || TEXT_SIZE
  const measured = measure(text)
  const { lines, longest } = wrap(measured, (Number(width) || Infinity) / fontSize)
  return {
    width: longest * fontSize,
    height: heightOf(measured, lines, Number(lineHeight) || LINE_HEIGHT) * fontSize,
  }
}

/** What an element covers of its cell; undefined for the track, for roads and for what shows nothing. */
export function elementBox(element: LayeredElement): Box | undefined {
  const around = (at: Point, { width, height }: Size) => {
    const { angle = 0, scaleX = 1, scaleY = 1 } = element
    const scaled = { width: width * Math.abs(scaleX), height: height * Math.abs(scaleY) }
    const turned = turnedSize(scaled, angle)
    return boxAround(at, turned.width, turned.height)
  }
  switch (element.type) {
    case 'Icon':
      return boxOf(drawnIcon(element))
    case 'Text': {
      const size = sizeOfText(element)
      const { x = 0, y = 0, originY } = element
      return element.text ? around({ x, y: originY === 'top' ? y + size.height / 2 : y }, size) : undefined
    }
    case 'Line': {
      if (!element.path.length) return undefined
      const { left, top } = placedStroke(element)
      return around({ x: left, y: top }, sizeOf(boxOfPath(element)))
    }
    case 'ArrowDistance':
      // Its heads reach furthest on paper.
      return element.points.length > 1 ? boxAroundMarks(arrowMarks(element.points, true)) : undefined
    default:
      return undefined
  }
}
