import { CoordFormat, TrackColor, type Format, type Route, type RouteSettings } from './types'

/** The model version that this program writes. */
export const CURRENT_VERSION = 4

/** A new roadbook, with the settings that its author prefers to the usual ones. */
export function getEmptyRoute(
  format: Format = 'cross_country',
  preferred: Partial<RouteSettings> = {},
): Route {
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
      units: 'metric',
      coordFormat: CoordFormat.degrees_decimal_minutes,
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
