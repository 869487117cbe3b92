import { bytesOfBase64 } from '@/utils/data/base64'

/** Where a picture that a document names may come from. */
export type PictureSource =
  /** SVG text, still to be sanitised. */
  | { kind: 'svg'; text: string }
  /** One of the program's own icons, served to the page; SVG is sanitised like any other. */
  | { kind: 'icon'; path: string; svg: boolean }
  /** A data URL of PNG, JPEG, GIF or WebP. */
  | { kind: 'raster'; url: string }

const ALLOWED_IMAGE_DATA_PREFIXES = /^data:image\/(png|jpe?g|gif|webp)[;,]/i
const SVG = /^data:image\/svg\+xml((?:;[^;,]*)*),/i
const ICON = /^\/icons\/[\w-]+\.(svg|png)$/

/** True for a data URL of a picture that cannot carry script, as SVG can. */
export const isSafeImageDataUri = (address: string): boolean =>
  ALLOWED_IMAGE_DATA_PREFIXES.test(address.trim())

/**
 * The one gate for pictures named in documents, on the clipboard and in the user's icons: image data
 * and the program's own icons pass, no other address is ever asked for.
 */
export function pictureSource(address: unknown): PictureSource | null {
  if (typeof address !== 'string') return null
  const url = address.trim()
  const icon = ICON.exec(url)
  if (icon) return { kind: 'icon', path: url, svg: icon[1] === 'svg' }
  if (isSafeImageDataUri(url)) return { kind: 'raster', url }
  const svg = SVG.exec(url)
  if (!svg) return null
  const data = url.slice(svg[0].length)
  const text = decode(data, /;\s*base64/i.test(svg[1]!))
  return text === null ? null : { kind: 'svg', text }
}

/** True for the address of a picture on the web, which passes only where a feature asks for one. */
export function isWebAddress(address: string): boolean {
  return /^https?:\/\//i.test(address.trim())
}

function decode(data: string, base64: boolean): string | null {
  try {
    if (!base64) return decodeURIComponent(data)
    return new TextDecoder().decode(bytesOfBase64(data))
  } catch {
    return null
  }
}
