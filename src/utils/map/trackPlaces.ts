import type { Waypoint } from '@/model/types'
import { changedStretch, followStretch, remembered, type ChangedStretch } from '../route/track/changedStretch'
import { placeOf } from './place'

/** A change of the track as it is drawn. */
export interface DrawnChange extends ChangedStretch {
  /** False when only entries of the roadbook lie or look otherwise, and none has come or gone. */
  hasHidden: boolean
}

/** What a point looks like on the map, as bits. */
export const Look = { shown: 1, blue: 2, orange: 4, yellow: 8 } as const

const lookOf = (waypoint: Waypoint): number =>
  (waypoint.show ? Look.shown : 0) |
  (waypoint.t_baseColor === 'red' ? 0 : Look.blue) |
  (waypoint.t_orangeActive ? Look.orange : 0) |
  (waypoint.t_yellowActive ? Look.yellow : 0)

/** Positions on the map's square plane, from 0 to 1 to the east and to the south. */
export const eastOf = (lon: number): number => lon / 360 + 0.5
export const southOf = (lat: number): number =>
  0.5 - Math.log(Math.tan(Math.PI / 4 + (lat * Math.PI) / 360)) / (2 * Math.PI)

/** A leg that is driven back is measured from its other end, and so lies a hair elsewhere. */
const ROUNDING = 1e-13

/** A difference to the east or west, not around the earth: the map goes on beyond its edges. */
const shortWay = (difference: number): number =>
  difference > 0.5 ? difference - 1 : difference < -0.5 ? difference + 1 : difference

/** A route comes to some places more than once. */
interface Visit {
  /** What lies no more than this farther away than the nearest counts as near. */
  blur?: number
  /** Of equally near ones that is meant to which the route comes first from this position, ahead or back. */
  from?: number
}

interface Corner {
  lng: number
  lat: number
}

/**
 * Where the route's points lie on the map's plane. Drawing learns from it what has changed, and the
 * pointer what lies under it: a look at all of 50,000 points takes a fraction of a millisecond.
 */
export class TrackPlaces {
  private seen: Waypoint[] = []
  private x = new Float64Array(0)
  private y = new Float64Array(0)
  looks = new Uint8Array(0)

  get length(): number {
    return this.looks.length
  }

  /** Takes the route over; answers the stretch in which a point lies or looks otherwise, if any. */
  follow(now: readonly Waypoint[]): DrawnChange | undefined {
    // An early edit replaces hundreds of records, of which few have moved.
    const { shift, ...changed } = changedStretch(this.seen, now)
    let { from, to } = changed
    while (from < to && from < to - shift && this.isSame(now[from]!, from)) from++
    while (to > from && to - shift > from && this.isSame(now[to - 1]!, to - 1 - shift)) to--
    this.seen = remembered(this.seen, now)
    if (from === to && shift === 0) return undefined

    const stretch = { from, to, shift }
    let hasHidden = shift !== 0
    for (let i = from; i < to && !hasHidden; i++) hasHidden = !(this.looks[i]! & Look.shown) || !now[i]!.show
    this.x = followStretch(this.x, stretch)
    this.y = followStretch(this.y, stretch)
    this.looks = followStretch(this.looks, stretch)
    for (let i = from; i < to; i++) {
      const waypoint = now[i]!
      const [lon, lat] = placeOf(waypoint)
      this.x[i] = eastOf(lon)
      this.y[i] = southOf(lat)
      this.looks[i] = lookOf(waypoint)
    }
    return { ...stretch, hasHidden }
  }

  private isSame(waypoint: Waypoint, index: number): boolean {
    if (Object.is(waypoint, this.seen[index])) return true
    const [lon, lat] = placeOf(waypoint)
    return (
      this.x[index] === eastOf(lon) &&
      this.y[index] === southOf(lat) &&
      this.looks[index] === lookOf(waypoint)
    )
  }

  /** Whether a stretch comes into a box; a look at some of its points tells. */
  touches(from: number, to: number, southWest: Corner, northEast: Corner): boolean {
    const [west, east] = [eastOf(southWest.lng), eastOf(northEast.lng)]
    const [north, south] = [southOf(northEast.lat), southOf(southWest.lat)]
    for (let i = from; i < to; i += 10)
      if (this.x[i]! >= west && this.x[i]! <= east && this.y[i]! >= north && this.y[i]! <= south) return true
    return false
  }

  /** The points in a box or on its edge; its corners stand in their order around it. */
  pointsInside(corners: readonly Corner[]): number[] {
    const ring = corners.map(({ lng, lat }) => ({ x: eastOf(lng), y: southOf(lat) }))
    const sides = ring.map((corner, i) => {
      const next = ring[(i + 1) % ring.length]!
      return { ...corner, alongX: next.x - corner.x, alongY: next.y - corner.y }
    })
    const inside: number[] = []
    for (let i = 0; i < this.length; i++) {
      let isLeft = false
      let isRight = false
      for (const { x, y, alongX, alongY } of sides) {
        const turn = alongX * (this.y[i]! - y) - alongY * shortWay(this.x[i]! - x)
        if (turn < 0) isLeft = true
        else if (turn > 0) isRight = true
      }
      // Of a box without an extent, all points of its line lie on neither side.
      if (isLeft !== isRight) inside.push(i)
    }
    return inside
  }

  /** The nearest point within the radius, or -1. */
  nearestPoint(
    x: number,
    y: number,
    radius: number,
    { entriesOnly = false, ...visit }: Visit & { entriesOnly?: boolean } = {},
  ): number {
    return this.nearest(radius, visit, (i) =>
      entriesOnly && !(this.looks[i]! & Look.shown) ? Infinity : this.squareToPoint(i, x, y),
    )
  }

  /** The position before which a point here would enter the route, or -1 when the track is farther than the radius. */
  nearestLeg(x: number, y: number, radius: number, visit: Visit = {}): number {
    return this.nearest(radius, visit, (i) => this.squareToLeg(i, x, y))
  }

  /** Goes on along the track, or back, for as long as it comes nearer to a place. */
  legPassing(x: number, y: number, leg: number): number {
    const squareTo = (i: number) => (i < this.length ? this.squareToLeg(i, x, y) : Infinity)
    while (squareTo(leg + 1) <= squareTo(leg)) leg++
    while (squareTo(leg - 1) < squareTo(leg)) leg--
    return leg
  }

  /** Which of two points is nearer to a place; the first where they are equally near. */
  nearerPoint(x: number, y: number, one: number, other: number): number {
    return this.squareToPoint(other, x, y) < this.squareToPoint(one, x, y) ? other : one
  }

  private squareToPoint(i: number, x: number, y: number): number {
    return shortWay(this.x[i]! - x) ** 2 + (this.y[i]! - y) ** 2
  }

  private squareToLeg(i: number, x: number, y: number): number {
    if (i === 0) return Infinity
    const share = this.shareOfLeg(i, x, y)
    const toX = shortWay(x - this.x[i - 1]!) - share * shortWay(this.x[i]! - this.x[i - 1]!)
    const toY = y - this.y[i - 1]! - share * (this.y[i]! - this.y[i - 1]!)
    return toX * toX + toY * toY
  }

  private nearest(
    radius: number,
    { blur = ROUNDING, from = 0 }: Visit,
    squareTo: (i: number) => number,
  ): number {
    let nearest = -1
    // What lies farther is no candidate any more.
    let limit = radius * radius
    const look = (i: number): void => {
      if (i < 0 || i >= this.length) return
      const square = squareTo(i)
      if (!(square < limit)) return
      nearest = i
      limit = Math.max(0, Math.sqrt(square) - blur) ** 2
    }
    look(from)
    for (let way = 1; limit > 0 && (from + way < this.length || from >= way); way++) {
      look(from + way)
      look(from - way)
    }
    return nearest
  }

  /** The place on a leg that lies nearest to this one. It is never an end of the leg: there lies a point. */
  placeOnLeg(leg: number, x: number, y: number): { x: number; y: number } {
    const share = Math.max(0.01, Math.min(0.99, this.shareOfLeg(leg, x, y)))
    const [fromX, fromY] = [this.x[leg - 1]!, this.y[leg - 1]!]
    return { x: fromX + share * shortWay(this.x[leg]! - fromX), y: fromY + share * (this.y[leg]! - fromY) }
  }

  /** How much of a leg lies before the place on it that is nearest to this one, from 0 to 1. */
  private shareOfLeg(leg: number, x: number, y: number): number {
    const alongX = shortWay(this.x[leg]! - this.x[leg - 1]!)
    const alongY = this.y[leg]! - this.y[leg - 1]!
    const length = alongX * alongX + alongY * alongY
    if (length === 0) return 0
    const share = (shortWay(x - this.x[leg - 1]!) * alongX + (y - this.y[leg - 1]!) * alongY) / length
    return share < 0 ? 0 : share > 1 ? 1 : share
  }
}
