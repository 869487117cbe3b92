import { t } from '@/configs/i18nPage'
import type { Waypoint } from '@/model/types'
import { viewToast } from '@/toasts'
import { BoundedMap } from '@/utils/data/boundedMap'
import { reasonOf } from '@/utils/data/reasonOf'
import type { DirectionsRoute } from '@/utils/directions/directionsRoute'
import {
  getDirections,
  hasDirections,
  keyOfLeg,
  pruneDiskCache,
  type Leg,
} from '@/services/directions/directionsService'
import { lngLatOf } from '@/utils/map/place'
import type { MapContext } from './context'

const CACHE_MAX_SIZE = 500

/** The ways that each map has found. They stay when the caches of the service are cleared. */
const memos = new WeakMap<MapContext, BoundedMap<string, DirectionsRoute>>()

/** The ways that this map has found, by the keys of their legs. */
export function directionsMemo(context: MapContext): BoundedMap<string, DirectionsRoute> {
  const memo = memos.get(context) ?? new BoundedMap<string, DirectionsRoute>(CACHE_MAX_SIZE)
  memos.set(context, memo)
  return memo
}

/** From a point of the route on; the way leaves it as the route does. */
export const legFrom = (from: Waypoint, to: Leg['to']): Leg => ({
  from: lngLatOf(from),
  to,
  bearing: from.t_cap,
})

/** The way along roads, or null where there is none. Fails when the service can't tell. */
export async function findWay(context: MapContext, leg: Leg): Promise<DirectionsRoute | null> {
  if (!hasDirections()) return null
  const memo = directionsMemo(context)
  const known = memo.get(keyOfLeg(leg))
  if (known) return known
  const route = await getDirections(leg, context.store.state.view.mapAndRoadBookLanguage)
  if (route) memo.set(keyOfLeg(leg), route)
  return route
}

let hasToldOfNoService = false
let isFailing = false

/** Said once in a row, to someone who draws. */
export function tellOfFailure(): void {
  if (!isFailing) viewToast.warning(t('The directions service cannot be reached: the leg is drawn straight.'))
  isFailing = true
}

/** The same for someone who draws: where it fails they are told, once in a row, and go on without roads. */
export async function findWayOrTell(context: MapContext, leg: Leg): Promise<DirectionsRoute | null> {
  if (!hasDirections() && !hasToldOfNoService) {
    hasToldOfNoService = true
    viewToast.info(t('No directions service is set up here: legs are drawn straight.'))
  }
  try {
    const route = await findWay(context, leg)
    isFailing = false
    return route
  } catch (error) {
    console.warn('[map] no directions:', reasonOf(error))
    tellOfFailure()
    return null
  }
}

let isSwept = false

/** Once a page, when it has nothing else to do, what the service has answered long ago is deleted. */
export function sweepDirections(): void {
  if (!isSwept) requestIdleCallback(() => void pruneDiskCache())
  isSwept = true
}
