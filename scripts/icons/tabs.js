/** The palette's tabs, their icons in order. */
import * as buildings from './records/buildings.js'
import * as cross from './records/crossCountry.js'
import { controls, waypoints, zones } from './records/crossCountryControls.js'
import * as nature from './records/nature.js'
import { notes } from './records/notes.js'
import * as shared from './records/shared.js'
import * as signs from './records/signs.js'
import { speedLimitEnds, speedLimits } from './records/speed.js'
import * as stage from './records/stageControls.js'
import * as terrain from './records/terrain.js'
import * as works from './records/works.js'
import { idOf } from './icon.js'

/**
 * Picks the third, fourth and fifth tulip marks by their place in the list and keeps just their
 * ids, which the Note tab hands to notes. An icon put in or moved near the front of that list
 * would give the notes other icons without any error, so check these positions whenever tulipMarks
 * changes.
 */
const [, , leave, lessVisible, narrow] = cross.tulipMarks.map(idOf)

/**
 * Each tab gathers its icons by spreading the lists of the records, so a new icon in such a list
 * appears here by itself, while a single shared icon has to be named. An icon may stand in several
 * tabs: resetDistance is in the rally and the cross-country tab, timeToWaypoint in the rally and
 * the speed tab. The rally tab gives qrUrl the order 52.5 on a copy, which leaves the shared
 * record as it is for other users.
 */
export const tabs = [
  {
    id: 'fc093f47-6387-41d9-bfaf-49a74fdf326d',
    name: 'Road & Stage Rally',
    class: 'road_rally',
    legacy_id: 8,
    icons: [
      ...stage.stageControls,
      ...stage.stageZones,
      ...stage.stagePlaces,
      shared.marshalPost,
      shared.spectators,
      ...stage.streetSigns,
      shared.recalibrateTrip,
      shared.gpsInfo,
      stage.signalStrength,
      shared.resetDistance,
      shared.timeToWaypoint,
      ...stage.stageDangers,
      shared.elevation,
      { ...shared.qrUrl, order: 52.5 },
      shared.distanceArrow,
      shared.straightDistanceArrow,
      shared.qrGps,
      shared.levelCrossing,
    ],
  },
  {
    id: 'a0649625-b488-4462-b211-68e2452d9480',
    name: 'Cross Country',
    class: 'cross_country',
    legacy_id: 5,
    icons: [
      ...cross.headings,
      ...cross.dangers,
      ...controls,
      ...zones,
      ...waypoints,
      ...cross.services,
      ...cross.places,
      ...cross.tulipMarks,
      ...cross.openingCar,
      shared.resetDistance,
      ...cross.categories,
    ],
  },
  {
    id: 'a04f2290-bf88-4724-ad42-038e05878c55',
    name: 'Landmarks',
    legacy_id: 2,
    icons: [
      ...nature.rocksAndBridges,
      ...nature.plants,
      ...buildings.dwellings,
      ...works.energy,
      ...nature.animals,
      ...works.fences,
      ...works.water,
      ...works.transport,
      ...buildings.publicPlaces,
    ],
  },
  {
    id: '517873db-6539-4e82-b72d-2b3bf392cbb4',
    name: 'Terrain',
    legacy_id: 4,
    icons: [...terrain.rivers, ...terrain.sands, ...terrain.hills, ...terrain.holes, ...terrain.surfaces],
  },
  {
    id: 'd3dc9354-fe43-49a2-870d-b4188e3a077b',
    name: 'Note',
    class: 'cross_country',
    legacy_id: 7,
    icons: notes({ leave, lessVisible, narrow }),
  },
  {
    id: 'd514a25e-fb7e-49f3-acda-8cead578361a',
    name: 'Signs',
    legacy_id: 9,
    icons: [...signs.orders, ...signs.roadDangers, ...signs.places],
  },
  {
    id: '95091146-896c-4235-9f64-8e370f170aec',
    name: 'Speed',
    legacy_id: 6,
    icons: [shared.timeToWaypoint, ...speedLimits, ...speedLimitEnds],
  },
]
