import type { LngLat, MapLibreEvent } from 'maplibre-gl'
import type { MapContext } from '../context'

/** Pixels by which the ground's height can shift a tilted map that is only zoomed or turned. */
const SHIFT = 10

/** Told with the camera's events where the move is ours. */
const OURS = { isOurs: true }
type Move = MapLibreEvent & Partial<typeof OURS>

export type LonLat = [lon: number, lat: number]

type State =
  /** The car is wanted, and the camera has not been with it yet. */
  | { kind: 'waiting' }
  | { kind: 'with the car'; centre: LngLat }
  /** Somebody has moved the map away; until the car is asked for. */
  | { kind: 'elsewhere' }

/** Keeps the camera with the car until anything else moves it. */
export class CarCamera {
  private state: State = { kind: 'waiting' }
  /** The last animated move of ours, and the zoom to which it leads. */
  private flight: { until: number; zoom?: number } = { until: 0 }
  /** The wheel zooms about the pointer, and the car stays wanted. */
  private isByWheel = false

  constructor(private readonly context: MapContext) {
    const { map } = context
    map.on('movestart', () => (this.isByWheel = map.scrollZoom.isActive()))
    map.on('moveend', ({ isOurs }: Move) => this.hasMoved(isOurs === true))
    map.on('dragstart', () => {
      if (this.state.kind === 'with the car') this.leave()
    })
  }

  /** A new drive begins, or the receiver is another one. */
  await(): void {
    this.state = { kind: 'waiting' }
  }

  leave(): void {
    this.state = { kind: 'elsewhere' }
  }

  /** An animation for each fix would never get to its end: the camera goes along in small steps. */
  goAlong(car: LonLat): void {
    const { map, fields } = this.context
    if (this.state.kind === 'elsewhere') return
    if (!fields.userPointerDown && !map.isMoving() && !fields.isCapturing) map.setCenter(car, OURS)
  }

  /** Goes to the car, and keeps the zoom of a move that this cuts short, as when a waypoint is marked right at the start. */
  flyTo(car: LonLat | undefined, duration: number, zoom = this.zoomAhead): void {
    const { map, fields } = this.context
    if (this.state.kind === 'elsewhere') this.await()
    if ((!car && zoom === undefined) || fields.isCapturing) return
    this.flight = { until: Date.now() + duration, zoom }
    const camera = { ...(car && { center: car }), ...(zoom !== undefined && { zoom }) }
    map.easeTo({ ...camera, duration, essential: true }, OURS)
  }

  private get zoomAhead(): number | undefined {
    return Date.now() < this.flight.until ? this.flight.zoom : undefined
  }

  private hasMoved(isOurs: boolean): void {
    const { map } = this.context
    const { state } = this
    if (state.kind === 'elsewhere' || (state.kind === 'waiting' && !isOurs)) return
    const centre = map.getCenter()
    const isAway =
      state.kind === 'with the car' &&
      !isOurs &&
      !this.isByWheel &&
      map.project(state.centre).dist(map.project(centre)) > SHIFT
    if (isAway) this.leave()
    else this.state = { kind: 'with the car', centre }
  }
}
