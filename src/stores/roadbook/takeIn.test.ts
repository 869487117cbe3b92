/*
 * Checks what happens to speeds, roads and history when waypoints from another roadbook, a track
 * file or the clipboard join the open one. The files live on a fake disk and the clipboard is a
 * variable, both set up anew with a fresh store before each test. Routes are built from short
 * lists of rows, and results are read back as plain arrays of speeds or road types.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { trackOf } from '@/model/trackTypes'
import type { Waypoint } from '@/model/types'
import { serialize } from '@/serializers/json/serialize'
import type { ProgramStore } from '..'
import { createProgramStore } from '../createProgramStore'
import { sitDown, type Desk } from '../../../test/fixtures/disk'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { copyWaypoints, pasteWaypoints } from './waypointClipboard'

const [TARMAC, PISTE, GRAVEL] = [8, 17, 4]

let desk: Desk
let store: ProgramStore
/**
 * A function and not a constant, because `setState` puts another route in the store.
 */
const waypoints = () => store.state.roadbook.roadbook.waypoints
const speeds = () => waypoints().map(({ safetyData }) => safetyData?.dssCustomSpeed)

/** The roads of each row, in and out, as its tulip draws them. */
const roads = () =>
  waypoints().map(({ tulip }) => {
    const { roadIn, roadOut } = trackOf(tulip)!
    // A road's own type comes first, then the one it inherited, then piste; with `||` a type of 0
    // counts as none too.
    return [roadIn, roadOut].map((road) => road.typeId || road.t_inheritedTrackType || PISTE)
  })

function withRoad(kind: 'roadIn' | 'roadOut', typeId: number): Partial<Waypoint> {
  // The computed key comes last and replaces the untyped road on that side, so the other side has
  // to inherit its type.
  const roadsOf = { roadIn: { handles: [] }, roadOut: { handles: [] }, [kind]: { handles: [], typeId } }
  return { tulip: { elements: [{ type: 'Track', eId: 'track', ...roadsOf }] } }
}

beforeEach(() => {
  desk = sitDown()
  let copied = ''
  Object.assign(globalThis.platformAPI!.clipboard, {
    readRTF: async () => copied,
    writeRTF: async (text: string) => void (copied = text),
  })
  store = createProgramStore()
  store.commit('resetRoadbook', store.state.view)
})

describe('what comes from a roadbook in the other unit', () => {
  const start = { safetyData: { dssCustomSpeed: 40 } }

  it('is driven as fast as there: a file', async () => {
    const inMiles = routeNorth('cross_country', [[5], [6, start]])
    inMiles.settings.units = 'statute'
    desk.files.set('/home/miles.vl2', serialize(inMiles))
    store.commit('setState', { roadbook: routeNorth('cross_country', [[0], [1, start]]) })
    await store.dispatch('appendTrack', '/home/miles.vl2')
    // The file's 40 is in miles per hour, and 40 × 1.609344 gives 64.37 km/h; the open roadbook's
    // own 40 stays as it is.
    expect(speeds()).toEqual([undefined, 40, undefined, expect.closeTo(64.37)])
  })

  it('is driven as fast as there: copied waypoints', async () => {
    store.commit('setState', { roadbook: routeNorth('cross_country', [[0, start], [1]]) })
    store.commit('waypointSelected', 0)
    await copyWaypoints(store)
    store.commit('toggleRoadbookUnits', 'statute')
    await pasteWaypoints(store)
    // The copy was made in metric and is converted on pasting, the original by the unit switch:
    // both turn from 40 km/h into 40 / 1.609344 = 24.85 mph.
    expect(speeds()).toEqual([expect.closeTo(24.85), expect.closeTo(24.85), undefined])
    store.commit('toggleRoadbookUnits', 'metric')
    expect(speeds()).toEqual([40, 40, undefined])
  })
})

describe('every row keeps its roads', () => {
  const changes = [[0], [1, withRoad('roadOut', TARMAC)], [2]] as Parameters<typeof routeNorth>[1]
  // In and out road of each row: the tarmac that leaves the second row goes on through the third,
  // which names no type itself.
  const own = [
    [PISTE, PISTE],
    [PISTE, TARMAC],
    [TARMAC, TARMAC],
  ]
  beforeEach(() => store.commit('setState', { roadbook: routeNorth('cross_country', changes) }))

  it.each(['appendTrack', 'prependTrack'] as const)('on both sides of a joint: %s', async (action) => {
    const leg = routeNorth('cross_country', [[5], [6, withRoad('roadIn', TARMAC)]])
    // Differs from the open route's piste, so an untyped row that lost its own roadbook's default
    // on joining would show up.
    leg.settings.defaultTrackType = GRAVEL
    desk.files.set('/home/leg.vl2', serialize(leg))
    await store.dispatch(action, '/home/leg.vl2')
    const inserted = [
      [GRAVEL, GRAVEL],
      [TARMAC, TARMAC],
    ]
    const joined = action === 'appendTrack' ? [...own, ...inserted] : [...inserted, ...own]
    expect(roads()).toEqual(joined)
    store.commit('undoEdit')
    expect(roads()).toEqual(own)
    store.commit('redoEdit')
    expect(roads()).toEqual(joined)
  })

  it('but not a track alone, which goes on with the road before it', async () => {
    const points = [3, 4].map((lat) => `<trkpt lat="${lat}" lon="0"/>`).join('')
    desk.files.set('/home/track.gpx', `<gpx><trk><trkseg>${points}</trkseg></trk></gpx>`)
    await store.dispatch('appendTrack', '/home/track.gpx')
    // The first three rows are the route's own; both track points continue the tarmac of the
    // third.
    expect(roads().slice(3)).toEqual([own[2], own[2]])
  })
})

it('a roadbook without points is no step', async () => {
  desk.files.set('/home/empty.vl2', serialize(routeNorth('cross_country', [])))
  await expect(store.dispatch('appendTrack', '/home/empty.vl2')).rejects.toThrow('no track')
  // An empty list must leave the history alone as well, so undo is still unavailable after both
  // attempts.
  store.commit('appendWaypoints', [])
  expect(store.state.roadbook.commandHistory.canUndo()).toBe(false)
})
