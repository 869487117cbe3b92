import { normalizeClass } from 'vue'
import { colors } from '@/constants'
import { collectGpxTags } from '@/model/gpxTags'
import type { Entry } from './entry'
import { TrackColor, type RouteSettings, type Waypoint } from '@/model/types'

/** Rows for black-and-white printers go without their coloured frames. */
export function isBlackAndWhite({ trackColor, showHighlight }: RouteSettings): boolean {
  return trackColor === TrackColor.black && !showHighlight
}

/** Ground of the distance box, by what the crew has to reach here. */
export function distanceBoxColor(waypoint: Waypoint): string {
  const { t_close, t_wps, waypointIcon } = waypoint
  if (t_close && !t_wps) return colors.PROXINOTE
  if (waypointIcon?.bgcolor) return waypointIcon.bgcolor
  if (t_wps) return colors.WPS
  if (waypoint.t_wpv) return colors.WPV
  if (waypoint.t_wpn) return colors.WPN
  if (waypoint.t_wpm) return colors.WPM
  if (waypoint.t_wpe) return colors.WPE
  return waypoint.t_wpc ? colors.WPC : 'none'
}

const TAG_CLASSES: Record<string, RegExp> = {
  reset: /reset\/?>/,
  cp: /checkpoint\/?>/,
  wps: /wps\/?>/,
  wpm: /wpm\/?>/,
  wpe: /wpe\/?>/,
  wpc: /wpc\/?>/,
  danger2: /danger>2</,
  danger3: /danger>3</,
}

/** Classes of a row's element that tell readers of the page what its waypoint is. */
export function rowClasses({ waypoint, settings, format }: Entry): string {
  const tags = collectGpxTags(waypoint).join()
  return normalizeClass([
    tags && Object.keys(TAG_CLASSES).filter((name) => TAG_CLASSES[name]!.test(tags)),
    {
      [format === 'road_rally' ? 'road_rally' : 'cross_country']: true,
      highlight: settings.showHighlight,
      showGpsCoords: waypoint.showCoordinates ?? settings.showCoordinates,
      dz: waypoint.t_dz,
      fz: waypoint.t_fz,
      midZone: waypoint.t_midZone,
      close: waypoint.t_close,
      next_is_close: waypoint.t_next_is_close,
      ss: format === 'road_rally' && waypoint.t_ss,
    },
  ])
}
