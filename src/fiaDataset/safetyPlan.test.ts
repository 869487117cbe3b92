/*
 * Runs mapSafetyPlan on small sets of items beside a straight track and checks both the plan and
 * the problems reported. Positions are given in metres north and east and turned into degrees, so
 * expected distances can be read straight from the arguments. The cases cover complete and
 * incomplete areas, markers that are far off or have no equivalent, and sections that end up
 * without a plan.
 */
import { expect, it } from 'vitest'
import { createSafetyIcon, createSafetyLabel, createSafetyPolygon } from '@/model/safety/items'
import type {
  GeoSafetyItem,
  SafetyAreaItem,
  SafetyIconItem,
  SpectatorAreaDetails,
} from '@/model/safety/types'
import { M_PER_DEG } from '@/utils/safetyPlan/geometry'
import { VL_ACTOR } from './identity'
import { mapSafetyPlan } from './safetyPlan'

/** Metres east of a track due north along the meridian, with a point every 100 metres. */
const at = (north: number, east: number) => ({ lat: north / M_PER_DEG, lng: east / M_PER_DEG })
/**
 * 101 points make 10 kilometres, starting on the equator, where one factor serves for latitude and
 * longitude alike.
 */
const track = Array.from({ length: 101 }, (_, i) => ({ lat: at(i * 100, 0).lat, lon: 0 }))

const map = (...items: GeoSafetyItem[]) =>
  mapSafetyPlan(items, { now: '2025-01-01T00:00:00.000Z', actor: VL_ACTOR, sectionId: 's', track })

const icon = (iconId: string, north = 0, east = 10, more: Partial<SafetyIconItem> = {}) =>
  createSafetyIcon(iconId, at(north, east), 'safety', more)

/** A square of 100 metres whose near edge lies 20 metres from the road. */
const area = (north: number, spectatorArea?: SpectatorAreaDetails, more: Partial<SafetyAreaItem> = {}) =>
  createSafetyPolygon([at(north, 20), at(north, 120), at(north + 100, 120), at(north + 100, 20)], 'safety', {
    spectatorArea,
    ...more,
  })
/**
 * No marshal count is stated, so an area with just these details needs a marshal's icon inside it
 * to be complete.
 */
const stated = { tapingRequirement: 'ropeWrapped', barrierRequirement: 'none' }

it('publishes areas that are fully stated, and asks for what is missing of the others', () => {
  // The post chief stands inside the first square, which counts as one marshal. The second square
  // has none but states 0, which is an answer too. The photographer, 200 metres east, lies outside
  // every square and goes to the one with the nearest corner.
  const { plan, problems } = map(
    area(2000, stated),
    icon('post-chief', 2050, 60),
    area(5000, { ...stated, predictedMarshalCount: 0 }),
    area(8000, undefined, { name: 'Jump' }),
    icon('photographer', 5050, 200, { name: 'Agency' }),
  )
  expect(plan!.spectatorAreas).toMatchObject([
    { predictedMarshalCount: 1, distanceFromRoadM: 20, tapingRequirement: 'ropeWrapped' },
    { predictedMarshalCount: 0, specialMediaLocations: [{ type: 'photographer', description: 'Agency' }] },
  ])
  // With 0 digits the tolerance is half a kilometre.
  expect(plan!.spectatorAreas[0]!.distanceFromStageStartKm).toBeCloseTo(2, 0)
  expect(plan!.spectatorAreas[0]).not.toHaveProperty('specialMediaLocations')
  expect(problems).toMatchObject([
    {
      kind: 'incomplete-area',
      item: 'Jump',
      missing: ['predictedMarshalCount', 'tapingRequirement', 'barrierRequirement'],
    },
  ])
})

it('takes no icon for something near it', () => {
  // 2,500 metres is beyond the limit, so this marker is reported and yet stays in the plan.
  const { plan, problems } = map(
    icon('post-chief', 0, 2500, { contact: { name: ' Ann ', callSign: 'K1', phone: '12' } }),
    icon('toilets', 0, 10, { rotation: 135 }),
    icon('stop-sign', 0, 10, { name: 'Halt' }),
    area(0, undefined, { kind: 'officials-parking', name: 'North' }),
    area(0, undefined, { kind: 'no-go', name: 'Cliff' }),
    createSafetyLabel(0, 0, 'Gate'),
  )
  expect(plan).toMatchObject({
    personnel: [{ role: 'stageMarshal', name: 'Ann', callSign: 'K1', contactInfo: 'Phone 12' }],
    safetyFeatures: [
      { type: 'cateringToilets', direction: 135 },
      { type: 'carPark', description: 'Officials Parking – North' },
    ],
  })
  // The label leaves neither an entry nor a problem.
  expect(problems.map(({ message }) => message)).toEqual([
    expect.stringMatching(/^"icon .*" sits 2\.5 km from the route, /),
    '"stop-sign" has no FIA equivalent, so "Halt" is not in the dataset.',
    'A no-go area has no FIA equivalent, so "Cliff" is not in the dataset.',
  ])
})

it('states no plan where nothing is in it', () => {
  // With no area to attach to, the photographer becomes a problem, and nothing else is there to
  // make a plan.
  expect(map(icon('photographer'))).toMatchObject({ problems: [{ kind: 'unmapped-icon' }] })
  expect(map(icon('photographer')).plan).toBeUndefined()
  expect(map(createSafetyLabel(0, 0, 'Gate'))).toEqual({ problems: [] })
})
