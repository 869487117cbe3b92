/*
 * Checks that icons taken from a wide tulip into a narrower one keep their place beside the
 * junction, and are pulled in only where they would be cut.
 */
import { expect, it } from 'vitest'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import type { IconElement } from '@/model/elements'
import { fitToFormat } from './fitToFormat'

const icon = (eId: string, x: number): IconElement => ({ type: 'Icon', eId, x, y: 60, w: 40 })

it('keeps pasted drawings whole and beside their junction', () => {
  const [waypoint] = makeRoute({ points: 2, format: 'cross_country_dakar' }).waypoints
  const [junction, edge] = [icon('junction', 140), icon('edge', 215)]
  waypoint!.tulip = { ...waypoint!.tulip, elements: [...waypoint!.tulip.elements, junction, edge] }
  const [pasted] = fitToFormat([waypoint!], 'cross_country_dakar', 'road_rally')
  const places = pasted!.tulip.elements.flatMap((one) => (one.type === 'Icon' ? [[one.eId, one.x]] : []))
  // Both move by -20: 140 becomes 120, and 215 becomes 195, which is then drawn in to 175.
  expect(places).toEqual([
    ['junction', 120],
    ['edge', 175],
  ])
})
