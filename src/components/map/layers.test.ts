/*
 * Checks which drawn layer a new one must go below, for plain, numbered and unlisted ids.
 */
import { expect, test } from 'vitest'
import { layerAbove } from './layers'

/**
 * Unlisted ids such as 'ground' and 'own' are never the answer.
 */
const drawn = [
  'ground',
  'country-label',
  'routeOrange',
  'route',
  'waypointNumber',
  'overlayTracksLayer-0',
  'own',
]

test.each([
  ['custom-tile-layer', 'routeOrange'],
  ['routeYellow', 'route'],
  ['routeWaypoint', 'waypointNumber'],
  ['overlayTracksLayer-1', undefined],
  ['waypointNumber', 'overlayTracksLayer-0'],
  ['one-that-is-not-listed', undefined],
])('%s comes below %s, whenever it is added', (id, above) => {
  expect(layerAbove(id, drawn)).toBe(above)
})
