import { colors, TICK_BALL_RADIUS, TICK_LENGTH } from '@/constants'
import type { Point, RoadElement, TrackElement } from '@/model/elements'
import { TrackColor, type RouteSettings } from '@/model/types'
import { roadCurve } from './curve'
import { junctionOf } from './frame'
import type { Box } from '../measure/boxes'
import { arrival, arrowHead, type Mark } from './marks'
import { getRoadProps } from './roadProps'
import { roadPoints, type TulipFrame } from './roads'

/** The waypoint's and the roadbook's say in how a tulip looks. */
export interface TulipLook extends TulipFrame {
  trackColor: TrackColor
  defaultTrackType: number
  /** The distance tick's angle, clockwise from up; none when the tick is hidden. */
  tickAngle?: number
  /** What the row's frames leave of the cell. */
  room: Box
}

const ARROW_HEAD_LENGTH = 16
const NO_GO_LINE_LENGTH = 16
/** From the tick's outer end to the centre of its ball, to the right and down. */
const BALL_SHIFT = 1.5
const HIGHLIGHT = { stroke: 'rgb(76,199,255)', opacity: 0.75, width: 16 }

/** The colour in which a roadbook shows its track. */
export function trackColorOf(settings: Pick<RouteSettings, 'showHighlight' | 'trackColor'>): TrackColor {
  const highlighted = settings.showHighlight && settings.trackColor === TrackColor.black
  return highlighted ? TrackColor.highlight : settings.trackColor
}

function lineColor(look: TulipLook): string {
  const black = look.trackColor === TrackColor.black || look.trackColor === TrackColor.highlight
  return black ? 'black' : colors.TRACK_FIA
}

function road(curve: Point[], typeId: number | undefined, color: string): Mark[] {
  return getRoadProps(typeId, color).map(({ stroke, strokeWidth, strokeLineCap, strokeDashArray }) => ({
    kind: 'line',
    points: curve,
    stroke,
    width: strokeWidth,
    cap: strokeLineCap,
    dash: strokeDashArray,
  }))
}

/** The curve as far as what is drawn at its end, so far beyond it, can be seen. */
function seen(curve: Point[], beyond: number, { left, top, right, bottom }: Box): Point[] {
  let count = curve.length
  const isHidden = () => {
    const towards = arrival(curve.slice(count - 2, count))
    const [x, y] = [curve[count - 1]!.x + towards.x * beyond, curve[count - 1]!.y + towards.y * beyond]
    return x < left || x > right || y < top || y > bottom
  }
  while (count > 2 && isHidden()) count--
  return curve.slice(0, count)
}

/** The way into the junction; road rally marks where it begins with a disc. */
export function trackInMarks(track: TrackElement, look: TulipLook): Mark[] {
  const { roadIn } = track
  const points = roadPoints(roadIn, 'track-in', track, look)
  const color = lineColor(look)
  const marks = road(
    roadCurve(points),
    roadIn.typeId || roadIn.t_inheritedTrackType || look.defaultTrackType,
    color,
  )
  if (look.format === 'road_rally')
    marks.push({ kind: 'disc', center: points.at(-1)!, radius: 6, fill: color })
  return marks
}

/** The way out: the arrow that the crew follows, and the tick that shows where the distance counts. */
export function trackOutMarks(track: TrackElement, look: TulipLook): Mark[] {
  const { roadOut } = track
  const whole = roadCurve(roadPoints(roadOut, 'track-out', track, look))
  const curve = seen(whole, ARROW_HEAD_LENGTH, look.room)
  const color = lineColor(look)
  const typeId = roadOut.typeId || roadOut.t_inheritedTrackType || look.defaultTrackType
  const marks = road(curve, typeId, color)
  marks.push(arrowHead(curve.at(-1)!, arrival(curve), ARROW_HEAD_LENGTH, ARROW_HEAD_LENGTH, color))
  if (look.tickAngle === undefined) return marks

  const ball = look.format === 'road_rally' || color !== 'black'
  const angle = (look.tickAngle * Math.PI) / 180
  const out = { x: Math.sin(angle), y: -Math.cos(angle) }
  const junction = junctionOf(track, look.format)
  const from = { x: junction.x - 1, y: junction.y }
  const end = { x: from.x + out.x * TICK_LENGTH, y: from.y + out.y * TICK_LENGTH }
  marks.push({
    kind: 'line',
    points: [from, end],
    stroke: 'black',
    width: 2,
    cap: ball ? 'round' : 'butt',
  })
  if (ball) {
    const center = { x: end.x + BALL_SHIFT, y: end.y + BALL_SHIFT }
    marks.push({ kind: 'disc', center, radius: TICK_BALL_RADIUS, fill: 'black' })
  }
  return marks
}

/** The band under the whole track, in highlight mode only. */
export function highlightMarks(track: TrackElement, look: TulipLook): Mark[] {
  if (look.trackColor !== TrackColor.highlight) return []
  const [into, out] = (
    [
      [track.roadIn, 'track-in'],
      [track.roadOut, 'track-out'],
    ] as const
  ).map(([road, part]) =>
    seen(roadCurve(roadPoints(road, part, track, look)), HIGHLIGHT.width / 2, look.room),
  )
  return [{ kind: 'line', points: [...into!.reverse(), ...out!], cap: 'round', ...HIGHLIGHT }]
}

/** A road that the crew does not take, closed by a bar in cross country. */
export function sideRoadMarks(
  element: RoadElement,
  track: TrackElement | undefined,
  look: TulipFrame,
): Mark[] {
  if (!element.end) return []
  const curve = roadCurve(roadPoints(element, 'road', track, look))
  const marks = road(curve, element.typeId || undefined, 'black')
  if (element.showNoGoLine !== false && look.format !== 'road_rally') {
    const [end, towards] = [curve.at(-1)!, arrival(curve)]
    const side = { x: (-towards.y * NO_GO_LINE_LENGTH) / 2, y: (towards.x * NO_GO_LINE_LENGTH) / 2 }
    marks.push({
      kind: 'line',
      points: [
        { x: end.x - side.x, y: end.y - side.y },
        { x: end.x + side.x, y: end.y + side.y },
      ],
      stroke: 'black',
      width: 2,
      cap: 'round',
    })
  }
  return marks
}
