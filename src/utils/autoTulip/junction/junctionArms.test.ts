import { expect, it } from 'vitest'
import { positionOf } from '../roads/northUp'
import { junctionArms } from './junctionArms'
import { mappedRoads } from './mappedRoads'
import { routeAround } from './routeAround'

const center = { lat: 45.1, lon: 7.1 }

it.each([0, 0.1, 0.2, 0.5, 0.7])(
  'takes a path beside a winding road for the same road (%d m more at each bend)',
  (more) => {
    const track = (aside: number) => ({
      id: aside,
      tags: { highway: 'track' },
      geometry: [0, 1.1, 0.3, 1.7, 0.9].map((x, bend) =>
        positionOf({ x: x + (bend && aside), y: -bend * (11 + more) }, center),
      ),
    })
    const route = routeAround([center, positionOf({ x: 0, y: -60 }, center)], 0)
    expect(junctionArms(mappedRoads([track(0), track(3)], [], center, false), route).arms).toHaveLength(1)
  },
)
