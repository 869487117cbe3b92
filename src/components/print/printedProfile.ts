/*
 * Prepares the elevation profile in two steps. The elevations, statistics and control markers are
 * worked out first and the sign pictures loaded. What comes back is a function that draws the
 * profile into a given PDF at a given size without waiting for anything more.
 */
import { loadSign, type Picture } from '@/components/cell/pictures'
import type { Route } from '@/model/types'
import { getControlMarkers } from '@/utils/elevation/controlMarkers'
import { calculateElevationStats, extractElevationData } from '@/utils/elevation/elevationData'
import { generateSVG } from '@/utils/elevation/printedProfile'
import type { PdfWriter } from '@/utils/pdf/pdfWriter'
import { nameOf, printableMarkup } from './printedPictures'

interface Size {
  width: number
  height: number
}

export type PrintedProfile = (pdf: PdfWriter, size: Size) => string | null

/** The route's elevation profile with its controls; none for a route without elevations. */
export async function printedProfile({ waypoints, settings }: Route): Promise<PrintedProfile | undefined> {
  const data = extractElevationData(waypoints)
  const stats = calculateElevationStats(data)
  if (!stats) return undefined
  // Indexes into all waypoints, not into the shown ones: shown, hidden, shown gives [0, 2].
  const shown = waypoints.flatMap(({ show }, index) => (show ? [index] : []))
  const markers = getControlMarkers(waypoints, shown)
  const pictures = new Map<string, Picture>()
  for (const { src } of markers) if (!pictures.has(src)) pictures.set(src, await loadSign(src))
  return (pdf, size) => {
    const iconDataUri = (src: string) => {
      const picture = pictures.get(src)!
      const markup = printableMarkup(picture)
      // Named by its markup, so a sign that stands at several controls has one name in the PDF.
      return pdf.form(nameOf(markup), picture, () => markup)
    }
    return generateSVG({ waypoints, data, stats, markers }, { ...size, units: settings.units, iconDataUri })
  }
}
