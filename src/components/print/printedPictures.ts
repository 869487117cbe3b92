import { embeddedRaster, loadPicture, printedMarkup, type Picture } from '@/components/cell/pictures'
import { t } from '@/configs/i18nPage'
import { bytesOfBase64 } from '@/utils/data/base64'
import { bannerImage } from '@/utils/pictures/bannerImage'
import type { PrintedPicture } from '@/utils/print/summary'
import banner from '../../../resources/pictures/banner.svg?raw'

/** The picture as a document of its own. */
export function printableMarkup(picture: Picture): string {
  const { viewBox, content } = printedMarkup(picture)
  return `<svg width="${picture.width}" height="${picture.height}" viewBox="${viewBox}">${content}</svg>`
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
    const bytes = bytesOfBase64(data.slice(data.indexOf(',') + 1))
    return { bytes, width, height }
  } catch (cause) {
    throw new Error(problem, { cause })
  }
}

export function programBanner(): PrintedPicture {
  const [, width, height] = /width="(\d+)" height="(\d+)"/.exec(banner)!
  return { svg: banner, width: Number(width), height: Number(height) }
}
