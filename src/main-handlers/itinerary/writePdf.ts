/*
 * Gathers what the PDF writer needs from the program's resources, namely fonts and banner, adds
 * the page's own image and painted words, and hands it all over with the itinerary. The timing is
 * passed on as it came, undefined for the plain itinerary.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { writeItineraryPdf } from '@/serializers/itinerary/pdf/writeItineraryPdf'
import type { EventInfoTiming } from '@/types/itinerary'
import type { ItineraryPdfPayload } from '@/types/itineraryDocuments'
import type { PdfFonts } from '@/utils/pdf/pdfWriter'
import { dataUrlBytes } from '../files/dataUrl'
import { wordPainter } from './paintedWords'

const FONTS = {
  regular: 'Arimo-Regular.ttf',
  bold: 'Arimo-Bold.ttf',
  arabic: 'NotoSansArabic-Regular.woff',
  arabicBold: 'NotoSansArabic-Bold.woff',
} satisfies Partial<Record<keyof PdfFonts, string>>

/**
 * Reads all fonts at once; a single missing file makes the whole export fail.
 */
async function readFonts(resources: string): Promise<PdfFonts> {
  const files = Object.entries(FONTS).map(async ([name, file]) => [
    name,
    await readFile(join(resources, 'fonts', file)),
  ])
  return Object.fromEntries(await Promise.all(files)) as PdfFonts
}

export async function writePdf(
  itinerary: ItineraryPdfPayload,
  resources: string,
  timing?: EventInfoTiming,
): Promise<Uint8Array> {
  const { headerImage, paperSize, paintedWords, itineraryOnly } = itinerary
  const svg = await readFile(join(resources, 'pictures', 'banner.svg'), 'utf8')
  const banner = { svg, width: 1669, height: 480 }
  // The page's image comes first, and the banner stays behind it for the writer to fall back on.
  const banners = headerImage ? [dataUrlBytes(headerImage), banner] : [banner]
  const fonts = await readFonts(resources)
  const look = { fonts, paperSize, banners, paintWord: wordPainter(paintedWords), itineraryOnly }
  return writeItineraryPdf(itinerary, look, timing)
}
