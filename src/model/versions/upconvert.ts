import type { IconLibrary } from '@/model/icons/iconLibrary'
import type { Route } from '@/model/types'
import { forgetUnsetFlags } from './forgetUnsetFlags'
import type { OlderRoute } from './older'
import { toVersion2 } from './toVersion2'
import { toVersion3 } from './toVersion3'
import { toVersion4 } from './toVersion4'

/** The route in the present version; every version goes through the next one. */
export function upconvert(route: OlderRoute, icons: IconLibrary): Route {
  if (route.version === 1) return toVersion4(toVersion3(toVersion2(route, icons)))
  forgetUnsetFlags(route)
  return toVersion4(route.version === 2 ? toVersion3(route) : route)
}
