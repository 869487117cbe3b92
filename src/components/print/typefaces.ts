/*
 * Fetches the font files side by side and gives their bytes under the keys of PdfFonts. If one
 * cannot be read, the whole call fails.
 */
import arabicBold from '@/../resources/fonts/NotoSansArabic-Bold.woff?url'
import arabic from '@/../resources/fonts/NotoSansArabic-Regular.woff?url'
import bold from '@/../resources/fonts/Arimo-Bold.ttf?url'
import display from '@/../resources/fonts/RussoOne-Regular.woff?url'
import regular from '@/../resources/fonts/Arimo-Regular.ttf?url'
import type { PdfFonts } from '@/utils/pdf/pdfWriter'

/**
 * The compiler asks for a file for every key of PdfFonts, even an optional one.
 */
const FILES = { regular, bold, arabic, arabicBold, display } satisfies Record<keyof PdfFonts, string>

/** The files of the typefaces that the page's texts are shown in, for a PDF. */
export async function readTypefaces(): Promise<PdfFonts> {
  const read = async ([name, address]: [string, string]) => {
    const answer = await fetch(address)
    // fetch also resolves for answers such as 404, so the status has to be checked here.
    if (!answer.ok) throw new Error(`The typeface ${address} cannot be read: ${answer.status}`)
    return [name, new Uint8Array(await answer.arrayBuffer())]
  }
  return Object.fromEntries(await Promise.all(Object.entries(FILES).map(read))) as PdfFonts
}
