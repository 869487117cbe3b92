/*
 * Gathers what the safety plan's export asks of the running program into one object of functions.
 * planDependencies binds them to a single stage, so they share its route, rows and units, and the
 * export hands over little more than a waypoint, an index or an icon's path. Capture and progress
 * are passed on as they were given.
 */
import { platform } from '@/api/platformAPI'
import { drawCell } from '@/components/cell/drawCell'
import type { MapCapture } from '@/components/safety/map/frames/capture'
import { renderRowInto } from '@/components/print/renderRowInto'
import { generateBrandedQr } from '@/components/qr/generateBrandedQr'
import { geoUrl } from '@/components/qr/geoUrl'
import { settings } from '@/configs/settings'
import type { Waypoint } from '@/model/types'
import { getElevation } from '@/services/elevation/heights'
import type { StageFacts } from '@/utils/itinerary/stageFacts'
import { readPictureFile } from '@/utils/pictures/canvas/pictureFile'
import { coordsToString } from '@/utils/route/coordinates/coordinateTexts'
import { metresOrFeet } from '@/utils/route/trackDistance/formatDistances'
import { waypointDistances } from '@/utils/route/trackDistance/routeDistances'
import { safetyPlanContextFor, unitsOf, waypointControlLabel } from '@/utils/safetyPlan/context'
import type { SafetyPlanExportDeps } from '@/utils/safetyPlan/document/types'

/** The address in a post's code, which a telephone opens in its map. */
function mapAddress({ lat, lon }: Waypoint): string {
  const { VL_GOOGLE_MAPS: page } = settings
  // Coordinates are rounded to six decimals for the map page, so 11.5 becomes 11.500000. geoUrl
  // gets them as they are.
  return page ? `${page}?q=${lat.toFixed(6)},${lon.toFixed(6)}` : geoUrl({ lat, lon })
}

/**
 * Without a slash lastIndexOf gives -1, so the slice starts at 0 and the whole text is the name.
 */
const fileOf = (src: string): string => src.slice(src.lastIndexOf('/') + 1)

/** The drawing of a safety icon. */
export const safetyIconSvg = (src: string): Promise<string | null> =>
  platform.app.readResource('safety-icons', fileOf(src))

/** The PDF takes no drawings as pictures, so the one in pixels that lies beside it goes in. */
async function safetyIconPng(src: string): Promise<string | null> {
  const png = await platform.app.readResourceBuffer('safety-icons', fileOf(src).replace(/\.svg$/i, '.png'))
  // A null buffer is passed on as null, without an attempt to read it as a picture.
  return png && readPictureFile(new Blob([png]))
}

/** What the safety plan needs of the running program. */
export function planDependencies(
  stage: StageFacts,
  { capture }: Pick<MapCapture, 'capture'>,
  onProgress: SafetyPlanExportDeps['onProgress'],
): SafetyPlanExportDeps {
  const { route, rows } = stage
  const units = unitsOf(route)
  return {
    capture,
    onProgress,
    contextFor: (waypoint) => safetyPlanContextFor(waypoint, stage),
    controlLabel: (waypoint) => waypointControlLabel(waypoint, rows),
    distancesFor: (index) => waypointDistances(route, index),
    coordText: (waypoint) => coordsToString(waypoint, route.settings.coordFormat),
    qr: (waypoint) => generateBrandedQr(mapAddress(waypoint), { size: 256 }),
    iconImage: safetyIconPng,
    async elevationFor({ lat, lon, ele }) {
      // The lookup takes the longitude first, the other way round from the map address above.
      const metres = ele || (await getElevation(lon, lat))
      return metres ? metresOrFeet(metres, units) : '–'
    },
    async rowSvgs(waypoint) {
      const [tulip, notes] = await Promise.all([
        drawCell(route, waypoint, 'tulip'),
        drawCell(route, waypoint, 'notes'),
      ])
      return { tulip: tulip.svg(), notes: notes.svg() }
    },
    // The waypoint is fixed first; the PDF and the place follow in a second call, and only then is
    // the row drawn. Its promise gives the height that the row took.
    rowRenderer: (waypoint) => (pdf, place) => renderRowInto(pdf, stage, waypoint, place),
  }
}
