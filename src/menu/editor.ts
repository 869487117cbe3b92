import { defaultPreferences, type ViewConfig } from '@/configs/preferences'
import { getEmptyRoute } from '@/model/emptyRoute'
import type { Format, Route, Waypoint } from '@/model/types'

/** What the menu's rules look at: the open roadbook, its selection and the view of it. */
export interface Editor {
  route: Route
  view: ViewConfig & { mapSnapToRoads: boolean }
  /** -1 for none. */
  selectedIndex: number
  selected?: Waypoint
  /** Several waypoints are selected on the map. */
  hasBoxSelection: boolean
  canUndo: boolean
  canRedo: boolean
}

export const isRoadRally = ({ route }: Editor): boolean => route.current_style === 'road_rally'

/** An editor before anything was done in it: what the menu shows until a window has told its state. */
export const freshEditor = (format: Format): Editor => ({
  route: getEmptyRoute(undefined, undefined, format),
  view: { ...defaultPreferences(), mapSnapToRoads: false },
  selectedIndex: -1,
  hasBoxSelection: false,
  canUndo: false,
  canRedo: false,
})
