import type { Point } from '@/model/elements'
import { arrowCurve } from './curve'
import { arrival, arrowHead, type Mark } from './marks'

const ARROW_HEAD_LENGTH = 9

/**
 * A double-headed dotted arrow. On screen its heads lie over the ends, where they are dragged; on
 * paper they stand beyond them.
 */
export function arrowMarks(points: readonly Point[], onPaper: boolean): Mark[] {
  if (points.length < 2) return []
  const curve = arrowCurve(points)
  const head = (line: readonly Point[]) => {
    const [end, towards] = [line.at(-1)!, arrival(line)]
    const back = onPaper ? 0 : ARROW_HEAD_LENGTH / 2
    const base = { x: end.x - towards.x * back, y: end.y - towards.y * back }
    return arrowHead(base, towards, ARROW_HEAD_LENGTH, ARROW_HEAD_LENGTH, 'black')
  }
  return [
    { kind: 'line', points: curve, stroke: 'black', width: 2.6, cap: 'round', dash: [0.325, 4.5] },
    head(curve),
    head(curve.toReversed()),
  ]
}
