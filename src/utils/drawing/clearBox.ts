import type { Point } from '@/model/elements'
import { trackOf } from '@/model/trackTypes'
import type { Format, Waypoint } from '@/model/types'
import { elementBox } from './elementBox'
import { covers, type Box } from './measure/boxes'
import { roadCurve } from './tulip/curve'
import { arrival } from './tulip/marks'
import { roadPoints, type RoadPart } from './tulip/roads'

/** Half the width of the widest line, and the length of the arrow at its end. */
const REACH = 8
const ARROW = 16

const isIn = ({ left, top, right, bottom }: Box, { x, y }: Point) =>
  x > left - REACH && x < right + REACH && y > top - REACH && y < bottom + REACH

/** The first of these boxes in which a tulip has nothing drawn; the very first where all are taken. */
export function clearBox<B extends Box>(waypoint: Waypoint, format: Format, boxes: readonly [B, ...B[]]): B {
  const { tulip, t_headingChange: headingChange = 0 } = waypoint
  const elements = tulip?.elements ?? []
  const track = trackOf(tulip)
  const curve = (road: Parameters<typeof roadPoints>[0], part: RoadPart) =>
    roadCurve(roadPoints(road, part, track, { format, headingChange }))
  const points = elements.flatMap((element) => {
    if (element.type === 'Road') return element.end ? curve(element, 'road') : []
    if (element !== track) return []
    const out = curve(track.roadOut, 'track-out')
    const [{ x, y }, towards] = [out.at(-1)!, arrival(out)]
    return [
      ...curve(track.roadIn, 'track-in'),
      ...out,
      { x: x + ARROW * towards.x, y: y + ARROW * towards.y },
    ]
  })
  const others = elements.flatMap((element) => elementBox(element) ?? [])
  const isClear = (box: Box) =>
    !others.some((other) => covers(box, other)) && !points.some((point) => isIn(box, point))
  return boxes.find(isClear) ?? boxes[0]
}
