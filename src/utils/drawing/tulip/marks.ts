import type { Point } from '@/model/elements'
import type { Box } from '../measure/boxes'

/** What a line, a filled shape or a disc looks like: the one description behind screen and paper. */
export type Mark =
  | {
      kind: 'line'
      points: readonly Point[]
      stroke: string
      width: number
      cap?: 'round' | 'butt' | 'square'
      dash?: readonly number[]
      opacity?: number
    }
  | { kind: 'shape'; points: readonly Point[]; fill: string }
  | { kind: 'disc'; center: Point; radius: number; fill: string }

/** The box around everything that the marks cover. */
export function boxAroundMarks(marks: readonly Mark[]): Box {
  const box = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity }
  for (const mark of marks) {
    const reach = mark.kind === 'disc' ? mark.radius : mark.kind === 'line' ? mark.width / 2 : 0
    for (const { x, y } of mark.kind === 'disc' ? [mark.center] : mark.points) {
      box.left = Math.min(box.left, x - reach)
      box.top = Math.min(box.top, y - reach)
      box.right = Math.max(box.right, x + reach)
      box.bottom = Math.max(box.bottom, y + reach)
    }
  }
  return box.left <= box.right ? box : { left: 0, top: 0, right: 0, bottom: 0 }
}

/** Direction in which a curve arrives at its end, as a unit vector. */
export function arrival(curve: readonly Point[]): Point {
  const [before, end] = [curve.at(-2)!, curve.at(-1)!]
  const length = Math.hypot(end.x - before.x, end.y - before.y) || 1
  return { x: (end.x - before.x) / length, y: (end.y - before.y) / length }
}

/** A triangle with its base across `at` and its tip `length` further on. */
export function arrowHead(at: Point, towards: Point, length: number, width: number, fill: string): Mark {
  const side = { x: (-towards.y * width) / 2, y: (towards.x * width) / 2 }
  return {
    kind: 'shape',
    fill,
    points: [
      { x: at.x + side.x, y: at.y + side.y },
      { x: at.x + towards.x * length, y: at.y + towards.y * length },
      { x: at.x - side.x, y: at.y - side.y },
    ],
  }
}
