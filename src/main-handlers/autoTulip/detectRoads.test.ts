/*
 * Tests `detectRoads` on drawn crossings, without a server or files. Roads are painted at known
 * bearings, clockwise from the top of the picture, and what is found is compared by the bearing of
 * its end. The first picture gives the roads, and the optional second one their surface.
 */
import { expect, it } from 'vitest'
import { angularDiff, bearingOf } from '@/utils/autoTulip/bearings'
import { TARMAC_ROAD, TRACK_PISTE } from '@/utils/autoTulip/roadTypes'
import {
  ASPHALT,
  drawCrossing,
  EARTH,
  GRASS,
  ORANGE,
  spoke,
  WHITE,
} from '../../../test/fixtures/drawnCrossing'
import { detectRoads } from './detectRoads'

/**
 * `toEqual` calls `asymmetricMatch` in place of comparing, so a bearing may be off by less than 3
 * degrees: for 90, 92 passes and 93 does not.
 */
const near = (bearing: number) => ({
  asymmetricMatch: (found: unknown) => angularDiff(found as number, bearing) < 3,
})

/** Northwards through the waypoint. */
const ahead = { entryBearing: 0, exitBearing: 0 }

// The route comes in on the road opposite to its entry bearing. In the fork, entry 0 uses the road
// at 180 and the exit the one at 20, which leaves 340. Turned back, entry 40 comes in at 220 and
// leaves there too, so 40 and 130 remain.
it.each<[string, number[], { entryBearing: number; exitBearing: number }, number[]]>([
  ['straight on', [0, 180], ahead, []],
  ['a side road to the right', [0, 90, 180], ahead, [90]],
  ['a crossing', [0, 85, 180, 275], ahead, [85, 275]],
  ['a turn off the main road', [0, 90, 180], { entryBearing: 0, exitBearing: 90 }, [0]],
  ['a fork', [180, 340, 20], { entryBearing: 0, exitBearing: 20 }, [340]],
  ['turned back', [40, 130, 220], { entryBearing: 40, exitBearing: 220 }, [40, 130]],
])('finds the roads that the route does not take: %s', async (_, bearings, route, sideRoads) => {
  const picture = drawCrossing(
    GRASS,
    bearings.map((bearing, i) => spoke(bearing, i % 2 ? WHITE : ORANGE)),
  )
  const { result } = await detectRoads(picture, undefined, route)
  expect(result.curves.map(({ end }) => bearingOf(end))).toEqual(sideRoads.map(near))
  expect(bearingOf(result.trackOut!.end)).toEqual(near(route.exitBearing))
  // No aerial picture is given, so the type is the same for orange and white roads.
  expect(result.trackInTypeId).toBe(TRACK_PISTE)
})

it('reads bends from the map and surfaces from the air', async () => {
  // An arc of radius 160 that starts at the centre, in steps of 4 degrees up to 116. As y grows
  // downwards, it sets out to the right and curls down to about (400, 486).
  const bend = Array.from({ length: 30 }, (_, i) => {
    const angle = (i * 4 * Math.PI) / 180
    return { x: 256 + 160 * Math.sin(angle), y: 256 + 160 * (1 - Math.cos(angle)) }
  })
  const roads = [spoke(0), spoke(180), { colour: WHITE, width: 12, points: bend }]
  // In the order of `roads`: the route runs on asphalt and the bend on earth, so a surface read
  // from the wrong road would show.
  const grounds = [ASPHALT, ASPHALT, EARTH]
  const { result, summary } = await detectRoads(
    drawCrossing(GRASS, roads),
    drawCrossing(
      GRASS,
      roads.map((road, i) => ({ ...road, colour: grounds[i]! })),
    ),
    ahead,
  )
  expect(result.curves).toHaveLength(1)
  const [{ end, handles, typeId }] = result.curves as [(typeof result.curves)[0]]
  expect(typeId).toBe(TRACK_PISTE)
  expect(bearingOf(end)).toBeGreaterThan(110)
  // It leaves eastwards and bends to the south.
  expect(bearingOf(handles[0]!)).toBeLessThan(bearingOf(end))
  expect(result.trackOut).toMatchObject({ typeId: TARMAC_ROAD, handles: [] })
  expect(result.trackInTypeId).toBe(TARMAC_ROAD)
  // `119@h1t6` is the bend: an end at 119 degrees, one handle, type 6. The route's own roads are
  // of type 18.
  expect(summary).toBe('entry=0.0 exit=0.0 curves=1 [119@h1t6] synth=0 [none] trackOut=0@h0t18 trackIn=t18')
})

it('finds nothing away from roads', async () => {
  // It crosses the whole picture, but 44 pixels below the centre at 256, too far off to be the
  // waypoint's road.
  const far = {
    ...spoke(90),
    points: [
      { x: 0, y: 300 },
      { x: 512, y: 300 },
    ],
  }
  for (const roads of [[], [far]]) {
    const { result } = await detectRoads(drawCrossing(GRASS, roads), undefined, ahead)
    expect(result).toEqual({ curves: [], trackOut: null })
  }
})

// A loop around the circle would never end with a step of 0, and would take 360 billion rounds
// with 1e-9.
it.each([0, -1, NaN, 1e-9])('comes to an end with a step of %s degrees', async (angularStepDeg) => {
  const { result } = await detectRoads(
    drawCrossing(GRASS, [spoke(0), spoke(90), spoke(180)]),
    undefined,
    ahead,
    {
      angularStepDeg,
      ringBandPx: 1e12,
    },
  )
  expect(result.curves.length).toBeLessThan(10)
})
