/*
 * Picks the way to read a stored roadbook by its version: a form reads the fields, `requireParts`
 * throws if there is nothing to build on, and `upconvert` makes the present route.
 */
import { phrase } from '@/configs/i18n'
import { CURRENT_VERSION } from '@/model/emptyRoute'
import type { IconLibrary } from '@/model/icons/iconLibrary'
import type { Route } from '@/model/types'
import type { Route1, Route2, Route3 } from '@/model/versions/older'
import { upconvert } from '@/model/versions/upconvert'
import type { Fields } from '@/utils/data/unknownFields'
import { number, type Reading } from './forms'
import { route1Form, route2Or3Form } from './olderForms'

/** Without these there is no roadbook to mend. */
export function requireParts(route: { waypoints?: unknown; settings?: unknown }): void {
  if (!route.waypoints) throw new Error(phrase('The roadbook has no list of waypoints.'))
  if (!route.settings) throw new Error(phrase('The roadbook has no settings.'))
}

/** Brings a roadbook of an older version to the present one. Without a known version it is of the first. */
export function readOlder(stored: Fields, icons: IconLibrary, reading: Reading): Route {
  // Without a number here, the comparisons below all fail and the roadbook is read as version 1.
  const version = Number(number(stored.version, reading))
  if (version === 2 || version === 3) {
    const route = route2Or3Form(stored, reading) as Route2 | Route3
    requireParts(route)
    return upconvert({ ...route, version } as Route2 | Route3, icons)
  }
  // A higher number is refused only without `data`; with that member the roadbook is read in the
  // layout of version 1.
  if (version > CURRENT_VERSION && !stored.data)
    throw new Error(phrase('The roadbook was made by a newer version of the program.'))
  const route = route1Form(stored, reading) as Route1
  // Version 1 has its list inside `data` and may lack settings, so `true` satisfies that check.
  requireParts({ waypoints: route.data?.waypoints, settings: true })
  return upconvert({ ...route, version: 1 }, icons)
}
