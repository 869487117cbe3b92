import type { Route } from '@/model/types'
import { latToString, lonToString } from '@/utils/route/coordinates/coordinateTexts'
import { printedPartial } from '@/utils/route/printedPartial'

/** One entry of the roadbook. Distances are texts with the sheet's decimals. */
export interface TsdSheetRow {
  lat: string
  lon: string
  segDistance?: string
  totalDistance?: string
  /** In force from here on; 0 before the first speed is set. */
  speed: number
  ordinal: number
  /** Counts the entries that carry a waypoint icon. */
  controlOrdinal?: number
  wptName: string
  wptType: string
  /** Metres. */
  openRadius: number | ''
  validateRadius: number | ''
}

export interface TsdSheetData {
  name: string
  /** Decimals of the distances; with three, times have hundredths too. */
  precision: 2 | 3
  waypoints: TsdSheetRow[]
}

export function prepareTsdData({ name, settings, waypoints }: Route): TsdSheetData {
  const { coordFormat, hundredthsStyle } = settings
  const precision = hundredthsStyle === 'thousandths' ? 3 : 2
  return {
    name,
    precision,
    waypoints: waypoints
      .filter(({ show }) => show)
      .map((waypoint) => {
        const { t_distance, t_partialDistance, waypointIcon } = waypoint
        return {
          lat: latToString(waypoint.lat, coordFormat),
          lon: lonToString(waypoint.lon, coordFormat),
          segDistance: printedPartial(t_distance, t_partialDistance, precision)?.toFixed(precision),
          totalDistance: t_distance?.toFixed(precision),
          speed: waypoint.t_speed ?? 0,
          ordinal: waypoint.t_ordinal ?? 0,
          controlOrdinal: waypoint.t_controlOrdinal,
          wptName: waypointIcon?.name ?? 'Unknown',
          wptType: waypointIcon?.type ?? 'N/A',
          openRadius: waypointIcon?.options?.open ?? '',
          validateRadius: waypointIcon?.options?.clear ?? '',
        }
      }),
  }
}
