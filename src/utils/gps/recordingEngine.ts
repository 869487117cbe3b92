import type { Position } from '@/utils/route/track/greatCircle'
import type { GpsFix } from './fix'
import { bearing, crossTrackMeters, metresBetween } from './geometry'
import { projectFixForward } from './projection'
import { STALE_MS, type GpsService } from './service'

export interface RecordingOptions {
  /** From the last point before the next one is looked for. */
  minSampleMeters: number
  /** Around a marked waypoint without track points: one beside it turns noise into a false tulip angle. */
  waypointClearanceMeters: number
  /** Keeps the ends of straights and the corners of bends, in place of a point every so many metres. */
  turnAwareSampling: boolean
  /** Half the width of the corridor in which a road counts as straight. */
  turnCorridorMeters: number
  /** The longest straight that is one leg. */
  maxSampleGapMeters: number
}

const DEFAULTS: RecordingOptions = {
  minSampleMeters: 15,
  waypointClearanceMeters: 25,
  turnAwareSampling: false,
  turnCorridorMeters: 4,
  maxSampleGapMeters: 100,
}

export type RecordingStatus = 'idle' | 'recording' | 'paused' | 'stopped'

export interface RecordingStats {
  status: RecordingStatus
  /** Without the pauses. */
  elapsedMs: number
  distanceKm: number
  trackPointCount: number
  waypointCount: number
}

/** Where the recording goes. */
export interface RecordingSink {
  appendTrackPoint(point: Position, ele: number | null): void
  /** False when the roadbook does not take it. */
  markWaypoint(point: Position, ele: number | null): boolean
}

type SampledPoint = Position & { ele: number | null }

const sampled = ({ lat, lon, altM }: GpsFix): SampledPoint => ({ lat, lon, ele: altM })

/**
 * Makes a track of a drive. Aware of turns, it keeps long straights' ends and bends' corners, so that the angles
 * of the tulips, which follow from the points beside a waypoint, are true.
 */
export class RecordingEngine {
  private status: RecordingStatus = 'idle'
  /** Of the stretches that are over. */
  private elapsedMs = 0
  private stretchStart = 0
  private distanceKm = 0
  private trackPointCount = 0
  private waypointCount = 0
  private hasStart = false
  /** The last point or mark, from which the next is measured. */
  private anchor: Position | null = null
  /** A fresh mark whose surroundings are still being left. */
  private heldMark: Position | null = null
  /** The straight that is being driven, and the last position on it. */
  private corridor: { bearing: number; end: SampledPoint } | null = null
  private readonly options: RecordingOptions

  constructor(
    private readonly receiver: Pick<GpsService, 'lastFix' | 'on' | 'off'>,
    private readonly sink: RecordingSink,
    private readonly onStats: (stats: RecordingStats) => void,
    options: Partial<RecordingOptions> = {},
    private readonly now: () => number = Date.now,
  ) {
    this.options = { ...DEFAULTS, ...options }
  }

  start(): void {
    if (this.status !== 'idle') return
    this.status = 'recording'
    this.stretchStart = this.now()
    this.receiver.on('fix', this.onFix)
    const fix = this.liveFix()
    if (fix) this.placeStart(fix)
    this.tell()
  }

  /** Goes on with a recording that broke off, from its last point, over the way that was driven since. */
  continue(broken: RecordingStats, last: Position, driven: readonly GpsFix[]): void {
    if (this.status !== 'idle') return
    const { elapsedMs, distanceKm, trackPointCount, waypointCount } = broken
    Object.assign(this, { distanceKm, trackPointCount, waypointCount })
    this.hasStart = true
    this.anchor = last
    this.status = 'recording'
    const now = this.now()
    this.elapsedMs = elapsedMs
    this.stretchStart = driven[0]?.receivedAt ?? now
    this.receiver.on('fix', this.onFix)
    for (const fix of driven) this.follow(fix)
    this.tell()
  }

  pause(): void {
    if (this.status !== 'recording') return
    this.elapsedMs = this.elapsed()
    this.status = 'paused'
    this.tell()
  }

  resume(): void {
    if (this.status !== 'paused') return
    this.status = 'recording'
    this.stretchStart = this.now()
    this.tell()
  }

  stop(): void {
    if (this.status !== 'recording' && this.status !== 'paused') return
    this.elapsedMs = this.elapsed()
    this.status = 'stopped'
    this.receiver.off('fix', this.onFix)
    const end = this.corridor?.end
    if (end && (end.lat !== this.anchor?.lat || end.lon !== this.anchor.lon)) this.recordPoint(end)
    this.corridor = null
    this.tell()
  }

  /** Places a waypoint where the car is at this moment. */
  mark(): 'ok' | 'no-fix' | 'rejected' {
    const fix = this.liveFix()
    if (!fix) return 'no-fix'
    const place = projectFixForward(fix, this.now())
    if (!this.sink.markWaypoint(place, fix.altM)) return 'rejected'
    this.hasStart = true
    this.waypointCount++
    this.holdClear(place)
    this.tell()
    return 'ok'
  }

  /** A receiver that has fallen silent knows where the car was, not where it is. */
  private liveFix(): GpsFix | null {
    const fix = this.receiver.lastFix()
    return fix?.valid && this.now() - fix.receivedAt <= STALE_MS ? fix : null
  }

  private readonly onFix = (fix: GpsFix): void => {
    if (this.status !== 'recording') return
    if (fix.valid) this.follow(fix)
    this.tell()
  }

  private follow(fix: GpsFix): void {
    if (!this.hasStart) return this.placeStart(fix)
    const { waypointClearanceMeters, minSampleMeters, turnAwareSampling, ...straight } = this.options
    if (this.heldMark && metresBetween(this.heldMark, fix) < waypointClearanceMeters) return
    this.heldMark = null
    const point = sampled(fix)
    const moved = metresBetween(this.anchor!, point)
    if (!this.corridor) {
      if (moved < minSampleMeters) return
      return turnAwareSampling ? this.enterCorridor(point) : this.recordPoint(point)
    }
    const aside = Math.abs(crossTrackMeters(this.anchor!, this.corridor.bearing, point))
    if (aside <= straight.turnCorridorMeters && moved <= straight.maxSampleGapMeters) {
      this.corridor.end = point
      return
    }
    this.recordPoint(this.corridor.end)
    this.enterCorridor(point)
  }

  private enterCorridor(point: SampledPoint): void {
    this.corridor = { bearing: bearing(this.anchor!, point), end: point }
  }

  private placeStart(fix: GpsFix): void {
    this.hasStart = true
    if (this.sink.markWaypoint(fix, fix.altM)) this.waypointCount++
    this.holdClear(fix)
  }

  private holdClear({ lat, lon }: Position): void {
    this.anchor = this.heldMark = { lat, lon }
    this.corridor = null
  }

  private recordPoint(point: SampledPoint): void {
    if (this.anchor) this.distanceKm += metresBetween(this.anchor, point) / 1000
    this.sink.appendTrackPoint(point, point.ele)
    this.anchor = point
    this.trackPointCount++
  }

  private elapsed(): number {
    return this.elapsedMs + (this.status === 'recording' ? this.now() - this.stretchStart : 0)
  }

  private tell(): void {
    const { status, distanceKm, trackPointCount, waypointCount } = this
    this.onStats({ status, elapsedMs: this.elapsed(), distanceKm, trackPointCount, waypointCount })
  }
}
