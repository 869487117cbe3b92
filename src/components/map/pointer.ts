import type { LngLat, Map as MapLibreMap, MapMouseEvent, Point } from 'maplibre-gl'
import { onScopeDispose } from 'vue'
import { IS_MAC } from '@/constants'
import { eastOf, southOf, type TrackPlaces } from '@/utils/map/trackPlaces'
import type { MapFields } from './context'
import { nearestPlaceAt, placeAt } from './ground'

/** Whoever stands first is asked first; the one who takes an event ends the round. */
const TURNS = ['safety', 'tools', 'editing'] as const
export type Turn = (typeof TURNS)[number]

export type PointerEventName = 'click' | 'dblclick' | 'contextmenu' | 'mousedown'

/** Of the open route: a point, or the leg that ends at a point. */
export type TrackHit = { kind: 'point'; index: number } | { kind: 'leg'; index: number }

export interface MapPointerEvent {
  lngLat: LngLat
  /** Pixels in the map. */
  point: Point
  originalEvent: MouseEvent
  /** What of the route lies under the pointer. */
  hit: TrackHit | undefined
  /** Keeps the map from panning or zooming by this event. */
  preventDefault(): void
}

type Taker = (event: MapPointerEvent) => boolean | void

/** As long as the pointer stays this near, in pixels, a press is a click. The renderer counts the same. */
export const CLICK_TOLERANCE = 3
const POINT_RADIUS = 10
const LINE_RADIUS = 12
/** Of an entry's disc, which lies above the track points. */
const ENTRY_RADIUS = 8
/** From this zoom on the track's points are seen, and can be taken. */
export const TRACK_POINT_ZOOM = 13

/** Says what lies under the pointer and hands its events round, one taker after the other. */
export class Pointer {
  private readonly takers: { name: PointerEventName; turn: Turn; taker: Taker }[] = []
  private at: Point | undefined
  /** What of the route lay under the pointer when it moved last. */
  hovered: TrackHit | undefined

  constructor(
    private readonly map: MapLibreMap,
    private readonly track: TrackPlaces,
    private readonly fields: MapFields,
  ) {
    for (const name of ['click', 'dblclick', 'contextmenu'] as const)
      map.on(name, (event) => this.handRound(name, event))
    map.on('mousedown', (event) => {
      fields.userPointerDown = true
      addEventListener('mouseup', () => (fields.userPointerDown = false), { once: true, capture: true })
      this.handRound('mousedown', event)
      const { button, ctrlKey } = event.originalEvent
      if (event.defaultPrevented && (button === 2 || (IS_MAC && ctrlKey))) this.awaitContextMenu(event)
    })
    map.on('mousemove', (event) => {
      this.at = event.point
      this.hover((this.hovered = this.hit))
    })
    map.on('mouseout', () => {
      this.at = undefined
      this.hover((this.hovered = undefined))
    })
  }

  /** What of the route lies under the resting pointer now: an edit may have moved it away. */
  get hit(): TrackHit | undefined {
    const place = this.at && placeAt(this.map, this.at)
    return place && this.hitAt(place)
  }

  /** The taker answers true when the event was meant for it. */
  on(name: PointerEventName, turn: Turn, taker: Taker): void {
    const entry = { name, turn, taker }
    this.takers.push(entry)
    this.takers.sort((one, other) => TURNS.indexOf(one.turn) - TURNS.indexOf(other.turn))
    onScopeDispose(() => this.takers.splice(this.takers.indexOf(entry), 1))
  }

  /** Whether anyone takes such events. */
  hears(name: PointerEventName): boolean {
    return this.takers.some((entry) => entry.name === name)
  }

  private handRound(name: PointerEventName, event: MapMouseEvent): void {
    const { point, originalEvent } = event
    const place = placeAt(this.map, point)
    // A box may begin in the sky. Everything else is done to a place.
    if (!place && name !== 'mousedown') return
    const shared = {
      lngLat: place ?? nearestPlaceAt(this.map, point),
      point,
      originalEvent,
      hit: place && this.hitAt(place, name === 'dblclick'),
      preventDefault: () => event.preventDefault(),
    }
    for (const entry of [...this.takers]) if (entry.name === name && entry.taker(shared)) return
  }

  /** The renderer raises no context menu for a press that was taken from it. */
  private awaitContextMenu(press: MapMouseEvent): void {
    const { clientX, clientY } = press.originalEvent
    const release = (event: MouseEvent) => {
      if (Math.hypot(event.clientX - clientX, event.clientY - clientY) >= CLICK_TOLERANCE) return
      // Some systems raise their own event only after this one, which would close a menu again.
      setTimeout(() => this.handRound('contextmenu', press))
    }
    addEventListener('mouseup', release, { once: true, capture: true })
  }

  /** A point counts before the line on which it lies. A double click also finds those that are too near each other to be seen. */
  hitAt(place: LngLat, evenUnseen = false): TrackHit | undefined {
    const x = eastOf(place.lng)
    const y = southOf(place.lat)
    const pixel = this.pixelAt(place)
    const findsHidden = evenUnseen || this.map.getZoom() >= TRACK_POINT_ZOOM
    const entryRadius = (findsHidden ? ENTRY_RADIUS : POINT_RADIUS) * pixel
    let point = this.track.nearestPoint(x, y, entryRadius, { entriesOnly: true, blur: pixel })
    if (point < 0 && findsHidden) point = this.track.nearestPoint(x, y, POINT_RADIUS * pixel, { blur: pixel })
    if (point >= 0) return { kind: 'point', index: point }
    const leg = this.track.nearestLeg(x, y, LINE_RADIUS * pixel)
    return leg >= 0 ? { kind: 'leg', index: leg } : undefined
  }

  /** How much of the map's plane a pixel covers. On a tilted map that grows with the distance. */
  private pixelAt({ lng, lat }: LngLat): number {
    const pixel = 1 / (512 * 2 ** this.map.getZoom())
    if (this.map.getPitch() === 0) return pixel
    const here = this.map.project([lng, lat])
    const beside = this.map.project([lng + 3600 * pixel, lat])
    return (10 * pixel) / Math.max(1, here.dist(beside))
  }

  private hover(hit: TrackHit | undefined): void {
    if (this.fields.cursorStateCaptured) return
    this.map.getCanvas().style.cursor = hit ? (hit.kind === 'point' ? 'move' : 'pointer') : ''
  }
}
