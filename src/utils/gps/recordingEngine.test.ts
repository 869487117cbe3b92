/*
 * Drives a simulated car past the recording engine and checks which waypoints and track points
 * come out. The clock, the car's place and the receiver are shared variables, set anew before each
 * test; driving moves clock and car and then sends a fix, so no real time passes. The sink
 * collects both kinds in one list, in the order in which the engine gives them out.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import type { Position } from '@/utils/route/track/greatCircle'
import type { GpsFix } from './fix'
import { destinationPoint, metresBetween } from './geometry'
import { RecordingEngine, type RecordingStats } from './recordingEngine'
import { GpsListeners } from './service'

class Receiver extends GpsListeners {
  last: GpsFix | null = null
  lastFix = () => this.last
}

let now: number
let receiver: Receiver
let car: Position
let stats: RecordingStats
let recorded: { kind: 'track' | 'mark'; place: Position }[]
let engine: RecordingEngine

function newEngine(turnAwareSampling = true): RecordingEngine {
  return new RecordingEngine(
    receiver,
    {
      appendTrackPoint: (place) => void recorded.push({ kind: 'track', place }),
      markWaypoint: (place) => recorded.push({ kind: 'mark', place }) > 0,
    },
    (told) => (stats = told),
    { turnAwareSampling },
    () => now,
  )
}

/** Five positions a second. */
function drive(metres: number, heading: number, step = 2): void {
  for (let done = 0; done < metres; done += step) {
    now += 200
    car = destinationPoint(car, heading, step)
    say({})
  }
}

function say(change: Partial<GpsFix>): void {
  const fix = {
    ...{ ...car, valid: true, quality: 1, sats: 8, altM: 100 },
    ...{ speedKmh: null, headingDeg: null, receivedAt: now, fixEpochMs: null, ...change },
  }
  // Stored before it is sent, so that `lastFix` already agrees with the event while the handlers
  // run.
  receiver.last = fix
  receiver.emit('fix', fix)
}

const fromStart = () =>
  recorded.map(({ kind, place }) => `${kind} ${Math.round(metresBetween(START, place))}`)
const START = { lat: 45, lon: 6 }

beforeEach(() => {
  now = 1e12
  car = START
  recorded = []
  receiver = new Receiver()
  engine = newEngine()
})

describe('a recorded drive', () => {
  it('begins with a waypoint, keeps the ends of straights and the corners', () => {
    engine.start()
    say({ valid: false })
    expect(recorded).toEqual([])
    drive(252, 0)
    drive(40, 90)
    engine.stop()
    const corner = destinationPoint(START, 0, 252)
    // The first valid fix, at 2 m, becomes the waypoint. A straight is followed from 28 m on, and
    // its end at 102 m is written once the car is more than 100 m from the mark; the next ends at
    // 202 m.
    expect(fromStart().slice(0, 3)).toEqual(['mark 2', 'track 102', 'track 202'])
    const beside = recorded.map(({ place }) => metresBetween(place, corner))
    expect(Math.min(...beside)).toBeLessThan(5)
    expect(metresBetween(recorded.at(-1)!.place, car)).toBe(0)
    // 126 steps north and 20 east, at 200 ms each, make 29,200 ms.
    expect(stats).toMatchObject({
      status: 'stopped',
      waypointCount: 1,
      elapsedMs: expect.closeTo(29_200, -3),
    })
    drive(300, 90)
    expect(metresBetween(recorded.at(-1)!.place, car)).toBeGreaterThan(290)
  })

  it('keeps its surroundings clear of a marked waypoint', () => {
    say({})
    engine.start()
    drive(60, 0)
    expect(engine.mark()).toBe('ok')
    drive(24, 0)
    drive(2, 90)
    // The car is about 24.1 m from the mark, within the clearance of 25 m, so there is no open
    // straight whose end `stop` would write.
    engine.stop()
    expect(fromStart()).toEqual(['mark 0', 'mark 60'])
  })

  it('does not count the pauses, in which only marks are taken', () => {
    say({})
    engine.start()
    drive(10, 0)
    engine.pause()
    drive(500, 0)
    expect(recorded.length).toBe(1)
    expect(engine.mark()).toBe('ok')
    engine.resume()
    drive(10, 0)
    // Two stretches of five steps count, 1000 ms each. The mark set in the pause starts a new
    // clearance, so the last 10 m give no track point.
    expect(stats).toMatchObject({
      status: 'recording',
      elapsedMs: 2000,
      waypointCount: 2,
      trackPointCount: 0,
    })
  })
})

it('marks nothing where the receiver has fallen silent', () => {
  expect(engine.mark()).toBe('no-fix')
  engine.start()
  say({})
  now += 10_000
  expect(engine.mark()).toBe('no-fix')
  say({ valid: false })
  expect(engine.mark()).toBe('no-fix')
  expect(recorded.length).toBe(1)
})

it('takes a point every so many metres where it is not to look for turns', () => {
  engine = newEngine(false)
  engine.start()
  drive(60, 0)
  // The clearance decides the first point, 26 m after the mark; from then on 15 m are needed,
  // which steps of 2 m reach at 16.
  expect(fromStart()).toEqual(['mark 2', 'track 28', 'track 44', 'track 60'])
})
