import { platform } from '@/api/platformAPI'
import { drawCell } from '@/components/cell/drawCell'
import type { MapCapture } from '@/components/safety/map/frames/capture'
import { renderRowInto } from '@/components/print/renderRowInto'
import { generateBrandedQr } from '@/components/qr/generateBrandedQr'
import { geoUrl } from '@/components/qr/geoUrl'
import { settings } from '@/configs/settings'
import type { Route, Waypoint } from '@/model/types'
import { getElevation } from '@/services/elevation/heights'
import type { ItineraryRow } from '@/types/itinerary'
import { readPictureFile } from '@/utils/pictures/canvas/pictureFile'
import { coordsToString } from '@/utils/route/coordinates/coordinateTexts'
import { getFormattedDistances, metresOrFeet } from '@/utils/route/trackDistance/formatDistances'
import { calculateWaypointDistances } from '@/utils/route/trackDistance/trackDistances'
import { safetyPlanContextFor, unitsOf, waypointControlLabel } from '@/utils/safetyPlan/context'
import type { SafetyPlanExportDeps } from '@/utils/safetyPlan/document/types'

/** The address in a post's code, which a telephone opens in its map. */
function mapAddress({ lat, lon }: Waypoint): string {
  const { VL_GOOGLE_MAPS: page } = settings
  return page ? `${page}?q=${lat.toFixed(6)},${lon.toFixed(6)}` : geoUrl({ lat, lon })
}

const fileOf = (src: string): string => src.slice(src.lastIndexOf('/') + 1)

/** The drawing of a safety icon. */
export const safetyIconSvg = (src: string): Promise<string | null> =>
  platform.app.readResource('safety-icons', fileOf(src))

/** The PDF takes no drawings as pictures, so the one in pixels that lies beside it goes in. */
async function safetyIconPng(src: string): Promise<string | null> {
  const png = await platform.app.readResourceBuffer('safety-icons', fileOf(src).replace(/\.svg$/i, '.png'))
  return png && readPictureFile(new Blob([png]))
}

/** What the safety plan needs of the running program. */
export function planDependencies(
  route: Route,
  rows: readonly ItineraryRow[],
  { capture }: Pick<MapCapture, 'capture'>,
  onProgress: SafetyPlanExportDeps['onProgress'],
): SafetyPlanExportDeps {
  const units = unitsOf(route)
  return {
    capture,
    onProgress,
    contextFor: (waypoint) => safetyPlanContextFor(waypoint, rows, route),
    controlLabel: (waypoint) => waypointControlLabel(waypoint, rows),
    distancesFor: (index) => getFormattedDistances(calculateWaypointDistances(index, route.waypoints), units),
    coordText: (waypoint) => coordsToString(waypoint, route.settings.coordFormat),
    qr: (waypoint) => generateBrandedQr(mapAddress(waypoint), { size: 256 }),
    iconImage: safetyIconPng,
    async elevationFor({ lat, lon }) {
      const metres = await getElevation(lon, lat)
      return metres ? metresOrFeet(metres, units) : '–'
    },
    async rowSvgs(waypoint) {
      const [tulip, notes] = await Promise.all([
        drawCell(route, waypoint, 'tulip'),
        drawCell(route, waypoint, 'notes'),
      ])
      return { tulip: tulip.svg(), notes: notes.svg() }
    },
    rowRenderer: (waypoint, header) => (pdf, x, y, maxWidth) =>
      renderRowInto(pdf, route, waypoint, { x, y, maxWidth, header }),
  }
}
