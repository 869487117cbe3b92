import { CoordFormat, TrackColor } from './types'
import type { Format, HundredthsStyle, Route, Units } from './types'

/** The model version that this program writes. */
export const CURRENT_VERSION = 4

/** A new roadbook; the arguments are the preferences that seed it. */
export function getEmptyRoute(
  units: Units = 'metric',
  coordFormat: CoordFormat = CoordFormat.degrees_decimal_minutes,
  format: Format = 'cross_country',
  trackColor: TrackColor = TrackColor.fia,
  showHeadings = true,
  showCoordinates = true,
  showDistanceTickMark = true,
  showAlternateDistance = false,
  showControlPointDetails = false,
  showControlPointOrdinals = true,
  showNeuFrame = false,
  showHighlight = true,
  hundredthsStyle: HundredthsStyle = 'on',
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
      units,
      coordFormat,
      showHighlight,
      showDistanceTickMark,
      showCoordinates,
      showHeadings,
      showCustomUrlInputModal: false,
      showAlternateDistance,
      showControlPointDetails,
      showControlPointOrdinals,
      showNeuFrame,
      hundredthsStyle,
      trackColor,
      defaultTrackType: 17,
      tulipLoweredLayout: false,
      etCombinedDisplay: true,
      notesTextAutoSize: true,
      largerTulipTerrainIcons: true,
    },
    t_totalDistance: 0,
  }
}
