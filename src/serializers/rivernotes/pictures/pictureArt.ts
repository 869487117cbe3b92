/*
 * Makes an address that can be shown from a picture element. Its text becomes a data address,
 * which `pictureSource` sorts by kind. A raster address goes out as `pictureSource` gives it,
 * while SVG is sanitized and encoded anew.
 */
import { base64 } from '@/utils/data/base64'
import { pictureSource } from '@/utils/pictures/gate'
import { sanitizeSvg, svgDocument } from '@/utils/pictures/sanitizeSvg'
import { textOf } from '../xml'
import { isPng } from './hash'

/** A picture's own art as an address, or undefined for one that cannot be shown. */
export function fpictureDataUri(element: Element): string | undefined {
  const source = pictureSource(addressOf(element))
  if (source?.kind === 'raster') return source.url
  if (source?.kind !== 'svg') return undefined
  try {
    return svgAddress(svgDocument(sanitizeSvg(source.text)))
  } catch {
    return undefined
  }
}

const svgAddress = (text: string) => `data:image/svg+xml;base64,${base64(text)}`

function addressOf(element: Element): string | undefined {
  const text = textOf(element).trim()
  if (isPng(element)) {
    // Base64 may be broken over lines; an empty result stays empty instead of becoming an address
    // without data.
    const data = text.replace(/\s+/g, '')
    return !data || data.startsWith('data:') ? data : `data:image/png;base64,${data}`
  }
  return text.includes('<svg') ? svgAddress(text) : undefined
}
