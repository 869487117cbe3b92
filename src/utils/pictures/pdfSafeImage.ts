/** What a data URL really holds. */
export type PictureKind =
  'png' | 'png-interlaced' | 'png-unusual' | 'jpeg' | 'jpeg-turned' | 'webp' | 'gif' | 'svg' | 'other'

/** Enough for the interlace byte of a PNG, the tag of a WebP and the first entries of a camera. */
const B64_HEAD_CHARS = 2048
/** How a camera was held, as its pictures say in the byte order of either kind; 1 is upright. */
const TURNED = /Exif\0\0.*?(?:\x12\x01\x03\0\x01\0\0\0|\x01\x12\0\x03\0\0\0\x01\0)[\x02-\x08]/s

const isDataUrl = (reference: unknown): reference is string =>
  typeof reference === 'string' && reference.startsWith('data:')

/** Icons of the account come with line breaks in their base64 text, and leave an SVG export with "%0A". */
export function cleanDataUrl<T>(reference: T): T | string {
  if (!isDataUrl(reference)) return reference
  const comma = reference.indexOf(',')
  if (!/;base64$/i.test(reference.slice(0, Math.max(0, comma)))) return reference
  const payload = reference.slice(comma + 1)
  if (!/[\s%]/.test(payload)) return reference
  return reference.slice(0, comma + 1) + cleanPayload(payload)
}

function cleanPayload(payload: string): string {
  let text = payload
  try {
    text = decodeURIComponent(payload)
  } catch {
    // A stray "%" is left out with the other characters that do not belong.
  }
  return text.replace(/[^A-Za-z0-9+/=_-]/g, '')
}

/** Goes by the picture's first bytes, not by the type that it declares. Null for what is no data URL. */
export function sniffDataUrl(reference: unknown): PictureKind | null {
  if (!isDataUrl(reference)) return null
  const comma = reference.indexOf(',')
  if (comma < 0) return 'other'
  const head = reference.slice(0, comma)
  const declaresSvg = /svg/i.test(head)
  if (!/;base64$/i.test(head)) return declaresSvg ? 'svg' : 'other'

  const bytes = firstBytes(reference.slice(comma + 1, comma + 1 + 4 * B64_HEAD_CHARS))
  if (!bytes) return 'other'
  const kind = rasterKind(bytes)
  if (kind) return kind
  return declaresSvg || /^\s*<(svg|\?xml)/.test(bytes) ? 'svg' : 'other'
}

/** One character a byte. */
function firstBytes(payload: string): string | null {
  const start = (/[\s%]/.test(payload) ? cleanPayload(payload) : payload).slice(0, B64_HEAD_CHARS)
  try {
    return atob(start.slice(0, start.length - (start.length % 4)))
  } catch {
    return null
  }
}

function rasterKind(bytes: string): PictureKind | null {
  if (bytes.startsWith('\x89PNG')) {
    const [depth, colours, interlace] = [24, 25, 28].map((at) => bytes.charCodeAt(at))
    if (interlace === 1) return 'png-interlaced'
    return depth === 8 && [0, 2, 3, 6].includes(colours!) ? 'png' : 'png-unusual'
  }
  if (bytes.startsWith('\xff\xd8')) return TURNED.test(bytes) ? 'jpeg-turned' : 'jpeg'
  if (bytes.startsWith('RIFF') && bytes.startsWith('WEBP', 8)) return 'webp'
  return bytes.startsWith('GIF') ? 'gif' : null
}

const pdfCanRead = (kind: PictureKind | null): boolean => kind === 'png' || kind === 'jpeg'

/** True for a picture that must be drawn anew before the PDF writer can use it. */
export function needsPlainPng(reference: unknown): boolean {
  if (typeof reference !== 'string' || !reference.trim()) return false
  const kind = sniffDataUrl(reference)
  // The PDF writer has no files: pictures named by an address are drawn into it as data.
  if (kind === null) return !/\.svg([?#]|$)/i.test(reference)
  return kind !== 'svg' && !pdfCanRead(kind)
}
