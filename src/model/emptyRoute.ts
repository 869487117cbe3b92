/*
 * Builds the starting record for a roadbook without waypoints, filling in default settings that
 * the caller can override.
 */
import { CoordFormat, TrackColor } from './types'
import type { Format, Route, RouteSettings, Units } from './types'

/** The model version that this program writes. */
export const CURRENT_VERSION = 4

/** A new roadbook, with the usual settings but for the `preferred` ones. */
export function getEmptyRoute(
  units: Units = 'metric',
  coordFormat: CoordFormat = CoordFormat.degrees_decimal_minutes,
  format: Format = 'cross_country',
  preferred: Partial<RouteSettings> = {},
): Route {
  // The arrays and objects written here are new for each call, so two roadbooks do not share them.
  // `preferred` is spread last and wins even over `units` and `coordFormat`: `{ showHeadings:
  // false }` replaces the default true. A key that is present with the value undefined also
  // overwrites its default.
  return {
    version: CURRENT_VERSION,
    name: '',
    description: '',
    startlocation: '',
    endlocation: '',
    current_style: format,
    waypoints: [],
    activeDraggingIcon: {},
    settings: {
      units,
      coordFormat,
      showHighlight: true,
      showDistanceTickMark: true,
      showCoordinates: true,
      showHeadings: true,
      showCustomUrlInputModal: false,
      showAlternateDistance: false,
      showControlPointDetails: false,
      showControlPointOrdinals: true,
      showNeuFrame: false,
      hundredthsStyle: 'on',
      trackColor: TrackColor.fia,
      defaultTrackType: 17,
      tulipLoweredLayout: false,
      etCombinedDisplay: true,
      notesTextAutoSize: true,
      largerTulipTerrainIcons: true,
      ...preferred,
    },
    t_totalDistance: 0,
  }
}
