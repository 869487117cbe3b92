import type { Format, Waypoint } from '@/model/types'
import { widthOf } from '@/utils/drawing/measure/textMeasure'
import { clearBox } from '@/utils/drawing/clearBox'

/** Where the tulip's cell begins in a row. */
const ROAD_RALLY_TULIP = 84

export const COUNTDOWN_SIZE = 14

/** The end of a stage's countdown: at the tulip's foot, or in another corner where a road leads there. */
export function countdownPlace(waypoint: Waypoint, text: string): { x: number; y: number } {
  const width = widthOf(text) * COUNTDOWN_SIZE
  const place = (x: number, y: number) => {
    const right = x - ROAD_RALLY_TULIP
    return { x, y, left: right - width, right, top: y - 11, bottom: y + 1 }
  }
  const { x, y } = clearBox(waypoint, 'road_rally', [
    place(280, 130.5),
    place(280, 14),
    place(88 + width, 14),
  ])
  return { x, y }
}

/** The line of a checkpoint's number: at the foot of the tulip or at its head. */
export function checkpointY(waypoint: Waypoint, format: Format): number {
  const line = (y: number) => ({ y, left: 22, right: 90, top: y - 21, bottom: y + 1 })
  return clearBox(waypoint, format, [line(115), line(32)]).y
}
