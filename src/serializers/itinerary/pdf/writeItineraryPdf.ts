/*
 * Puts the whole PDF together from top to bottom: banner, optional start sequence, stage, optional
 * class information, refuelling and table. Each drawing function returns the y at which the next
 * one starts, so their order in the code is their order on the paper. The table comes last because
 * it alone adds further pages.
 */
import type { EventInfoTiming } from '@/types/itinerary'
import type { ItineraryDocument, PaperSize } from '@/types/itineraryDocuments'
import type { PaintWord } from '@/utils/pdf/paintedFont'
import { PdfWriter, type PdfFonts } from '@/utils/pdf/pdfWriter'
import { drawBanner, drawRefuelling, drawStage, type Banner } from './head'
import { MARGIN, PAPER, SECTION_WIDTH, type Sheet } from './page'
import { drawEventInfoHeader, drawStartSequence } from './startSequence'
import { drawTable } from './table'

interface Look {
  fonts: PdfFonts
  paperSize: PaperSize
  /** The first of these that can be drawn. */
  banners: readonly Banner[]
  paintWord?: PaintWord
  /** False names the starts of the classes too, in short below the stage. */
  itineraryOnly?: boolean
}

/** The itinerary as a sheet for officials and crews; with a timing the start sequence heads it. */
export function writeItineraryPdf(
  itinerary: ItineraryDocument,
  { fonts, paperSize, banners, paintWord, itineraryOnly = true }: Look,
  timing?: EventInfoTiming,
): Promise<Uint8Array<ArrayBuffer>> {
  const [pageWidth, height] = PAPER[paperSize]
  const pdf = new PdfWriter(
    fonts,
    { title: `Itinerary - ${itinerary.stageName}`, creator: 'Velmora' },
    paintWord,
  )
  // The width excludes the strip on the right where the table draws its section bars.
  const sheet: Sheet = { pdf, width: pageWidth - 2 * MARGIN - SECTION_WIDTH }
  const addPage = () => pdf.addPage(pageWidth, height)
  addPage()
  let y = drawFirst(sheet, banners, MARGIN - 2)
  const hasClasses = itinerary.eventInfo.classes.length > 0
  // A timing without classes has no effect.
  if (timing && hasClasses) y = drawStartSequence(sheet, itinerary, timing, y)
  y = drawStage(sheet, itinerary, y)
  if (!itineraryOnly && hasClasses) y = drawEventInfoHeader(sheet, itinerary, y)
  y = drawRefuelling(sheet, itinerary, y)
  drawTable(sheet, itinerary, y, { height, addPage })
  return pdf.finish()
}

/**
 * Banners are tried in turn until one is drawn without an error; a failure is logged and doesn't
 * stop the document. If none succeeds, y comes back unchanged and the stage moves up.
 */
function drawFirst(sheet: Sheet, banners: readonly Banner[], y: number): number {
  for (const banner of banners) {
    try {
      return drawBanner(sheet, banner, y)
    } catch (error) {
      console.warn('[ITINERARY PDF] the header image cannot be drawn:', error)
    }
  }
  return y
}
