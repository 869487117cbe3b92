import { onScopeDispose, shallowRef, type ShallowRef } from 'vue'
import type { MapContext } from '@/components/map/context'
import type { PrintFrame, PrintSquare } from '@/model/safety/types'
import { frameInSquare, type CaptureTarget } from '@/utils/safetyPlan/frames'
import { cameraOf, eventOf, FRAME_MOVE, settleCamera, type CameraView } from './camera'
import { isInSquare, printSquare, type Square } from './guide'
import { holdFrame, matchScale } from './hold'
import { measureScale, reportedScale, zoomsBetween } from './scale'

const MOVE_MS = 600
const MOVE_AT_MOST_MS = 1500
const INPUTS = ['wheel', 'mousedown', 'touchstart', 'keydown']
/** Room around what is framed by itself, in sides of the square. */
const INNER_MARGIN = 0.08
const always = () => true

export interface PrintFrames {
  /** The square that the organiser sees and that prints; undefined while there is no room for one. */
  guide: ShallowRef<Square | undefined>
  square(): PrintSquare
  /** Positions of the roadbook entries that lie in the square. */
  waypointsInPrintSquare(): number[]
  /** What the organiser sees, to be shown again at any time. */
  currentViewFrame(): PrintFrame
  /** Shows a post as it prints; ends when the ground has come. */
  fitTarget(target: CaptureTarget, animate: boolean): Promise<void>
  releaseHold(): void
}

export function printFrames({ map, store }: MapContext): PrintFrames {
  const { roadbook } = store.state
  const guide: PrintFrames['guide'] = shallowRef()
  const square = () => printSquare(map, guide.value)
  let releaseHold = () => {}
  /** Of several moves only the last one settles. */
  let lastMove = 0
  /** Whoever takes the map in hand or elsewhere keeps what he sees, however late the ground comes. */
  function letGo(): void {
    lastMove++
    releaseHold()
  }
  const canvas = map.getCanvas()
  for (const input of INPUTS) canvas.addEventListener(input, letGo, { passive: true })
  map.on('movestart', (event) => 'isFrameMove' in event || letGo())
  onScopeDispose(() => {
    for (const input of INPUTS) canvas.removeEventListener(input, letGo)
    letGo()
  })

  function currentViewFrame(): PrintFrame {
    letGo()
    map.stop()
    const { center, zoom, bearing, pitch } = cameraOf(map)
    const [lon, lat] = center
    const shownSquare = square()
    const scale = measureScale(map, shownSquare)
    const zooms = zoomsBetween(scale, reportedScale(map))
    return {
      lat,
      lon,
      // Over hills the reported zoom is not the one that the screen shows.
      zoom: zoom - (zooms ?? 0),
      bearing,
      pitch,
      ...(zooms !== undefined && { scale: scale! }),
      ...(shownSquare.side > 0 && { square: shownSquare }),
    }
  }

  /** Moves the camera. Gives a way to ask whether it is still wanted there; nothing when it is not by then. */
  async function ease(start: () => void): Promise<(() => boolean) | undefined> {
    letGo()
    const move = lastMove
    start()
    await eventOf(map, 'moveend', MOVE_AT_MOST_MS)
    const isWanted = () => move === lastMove
    return isWanted() && !map.isMoving() ? isWanted : undefined
  }

  async function fitFrame(frame: PrintFrame, animate: boolean): Promise<void> {
    const { lat, lon, bearing = 0, pitch = 0 } = frame
    // The window may have another size by now.
    const { zoom, scale, offset } = frameInSquare(frame, square())
    const view: CameraView = { center: [lon, lat], zoom, bearing, pitch }
    const isAside = Math.hypot(offset.x, offset.y) >= 1

    const isWanted = animate
      ? await ease(() => map.easeTo({ ...view, offset: [offset.x, offset.y], duration: MOVE_MS }, FRAME_MOVE))
      : always
    if (!isWanted) return
    await settleCamera(map, view, isWanted)
    if (!isWanted()) return
    if (isAside) map.panBy([-offset.x, -offset.y], { animate: false }, FRAME_MOVE)
    if (!scale || scale <= 0) return
    const landed = isAside ? cameraOf(map) : view
    await matchScale(map, landed, scale, square, isWanted)
    if (animate && isWanted()) releaseHold = holdFrame(map, landed, scale, square, isWanted)
  }

  async function fitTarget(target: CaptureTarget, animate: boolean): Promise<void> {
    if ('frame' in target) return fitFrame(target.frame, animate)
    const { north, south, east, west } = target.bounds
    const { left, top, side, width, height } = square()
    const inner = side * INNER_MARGIN
    const padding = {
      left: left + inner,
      right: width - left - side + inner,
      top: top + inner,
      bottom: height - top - side + inner,
    }
    const fit = () =>
      map.fitBounds(
        [west, south, east, north],
        { padding, bearing: 0, pitch: 0, duration: animate ? MOVE_MS : 0, animate },
        FRAME_MOVE,
      )
    if (!animate) fit()
    const isWanted = animate ? await ease(fit) : always
    if (isWanted) await settleCamera(map, { ...cameraOf(map), bearing: 0, pitch: 0 }, isWanted)
  }

  return {
    guide,
    square,
    waypointsInPrintSquare() {
      const area = square()
      if (area.side <= 0) return []
      const { waypoints } = roadbook.roadbook
      return waypoints.flatMap(({ show, lat, lon }, index) =>
        show && Number.isFinite(lat) && Number.isFinite(lon) && isInSquare(map.project([lon, lat]), area)
          ? [index]
          : [],
      )
    },
    currentViewFrame,
    fitTarget,
    releaseHold: letGo,
  }
}
