import { embeddedRaster, loadPicture, type Picture } from '@/components/cell/pictures'
import { t } from '@/configs/i18nPage'
import { bannerImage } from '@/utils/pictures/bannerImage'
import { draw } from '@/utils/pictures/canvas/scaleImage'
import { svgDocument } from '@/utils/pictures/sanitizeSvg'
import type { PrintedPicture } from '@/utils/print/summary'
import banner from '../../../resources/pictures/banner.svg?raw'

/** What the PDF's SVG part leaves out. */
const NEEDS_BROWSER = /<filter|filter[=:]/
/** Pixels of the longer side: an icon is a centimetre wide. */
const ICON_PIXELS = 600

/** The markup of a picture as the PDF can draw it, in the picture's own units. */
export function printableMarkup(picture: Picture): string {
  const { svg, image, width, height } = picture
  if (svg && !NEEDS_BROWSER.test(svg.content)) return svgDocument(svg)
  const scale = ICON_PIXELS / Math.max(width, height)
  const address = svg
    ? draw(image, width * scale, height * scale).toDataURL('image/png')
    : embeddedRaster(picture)
  return (
    `<svg xmlns:xlink="http://www.w3.org/1999/xlink" width="${width}" height="${height}">` +
    `<image width="${width}" height="${height}" xlink:href="${address}"/></svg>`
  )
}

/** The same picture has the same name in all rows, so that the PDF holds it once. */
const names = new Map<string, string>()

export function nameOf(markup: string): string {
  const name = names.get(markup) ?? `picture${names.size}`
  names.set(markup, name)
  return name
}

/** The picture at the head of the first page; none where the roadbook's author wants none. */
export async function headerPicture(stored: string | null | undefined): Promise<PrintedPicture | undefined> {
  if (stored === '') return undefined
  if (stored === null || stored === undefined) return programBanner()
  return documentPicture(bannerImage(stored), t('The header image cannot be read.'))
}

/** A picture of the roadbook's own. One that cannot be read fails the print rather than leave a gap. */
export async function documentPicture(address: string | null, problem: string): Promise<PrintedPicture> {
  try {
    const picture = await loadPicture(address ?? '')
    const { width, height } = picture
    const data = embeddedRaster(picture)
    const bytes = Uint8Array.from(atob(data.slice(data.indexOf(',') + 1)), (char) => char.charCodeAt(0))
    return { bytes, width, height }
  } catch (cause) {
    throw new Error(problem, { cause })
  }
}

export function programBanner(): PrintedPicture {
  const [, width, height] = /width="(\d+)" height="(\d+)"/.exec(banner)!
  return { svg: banner, width: Number(width), height: Number(height) }
}
