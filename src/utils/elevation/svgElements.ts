import { writeXml, type XmlAttributes } from '@/serializers/xml/writeXml'
import type { GraphArea, GraphPoint } from './profileLine'

export const element = (name: string, attributes: XmlAttributes, text?: string): string =>
  writeXml({ name, attributes, text })

/** An SVG document with a line for each element. */
export function svgDocument(width: number, height: number, elements: readonly string[]): string {
  const attributes = { xmlns: 'http://www.w3.org/2000/svg', width, height, viewBox: `0 0 ${width} ${height}` }
  return [element('svg', attributes).replace(/\/>$/, '>'), ...elements, '</svg>'].join('\n')
}

export function gridLines({ left, right, top, bottom }: GraphArea, width: number): string[] {
  return [1, 2, 3].map((k) => {
    const y = top + (k * (bottom - top)) / 4
    return element('line', {
      x1: left,
      y1: y,
      x2: right,
      y2: y,
      stroke: '#dddddd',
      'stroke-width': width,
    })
  })
}

export const HIGHEST_COLOR = '#dc3545'
export const LOWEST_COLOR = '#28a745'

/** The corners of a triangle that points at a graph's edge from outside: from below, or from above. */
export const triangleAt = (x: number, edge: number, side: 1 | -1): string =>
  `${x},${edge} ${x - 5},${edge + 5 * side} ${x + 5},${edge + 5 * side}`

/** Marks the highest point from below the graph and the lowest one from above. */
export function extremeMarkers(
  { top, bottom }: GraphArea,
  { highest, lowest }: { highest: GraphPoint; lowest: GraphPoint },
): string[] {
  const line = ({ x }: GraphPoint, stroke: string) =>
    element('line', {
      x1: x,
      y1: top,
      x2: x,
      y2: bottom,
      stroke,
      'stroke-width': 1.5,
      'stroke-dasharray': '4,3',
    })
  return [
    line(highest, HIGHEST_COLOR),
    element('polygon', { points: triangleAt(highest.x, bottom, 1), fill: HIGHEST_COLOR }),
    line(lowest, LOWEST_COLOR),
    element('polygon', { points: triangleAt(lowest.x, top, -1), fill: LOWEST_COLOR }),
  ]
}
