import { MISSING_ICON } from '@/model/icons/iconLibrary'
import { draw } from '@/utils/pictures/canvas/scaleImage'
import { isWebAddress, pictureSource } from '@/utils/pictures/gate'
import { cleanDataUrl, needsPlainPng } from '@/utils/pictures/pdfSafeImage'
import { printsAlike } from '@/utils/pictures/printsAlike'
import { sanitizeSvg, svgDocument, type SvgPicture } from '@/utils/pictures/sanitizeSvg'

/** A picture ready to be drawn, at its own size. */
export interface Picture {
  image: HTMLImageElement
  width: number
  height: number
  /** Present on pictures in vectors, which print as such. */
  svg?: SvgPicture
}

const known = new Map<string, Promise<Picture>>()
let hits = 0
let misses = 0

/** How often a vector picture was at hand already; for the render timing report. */
export function iconShapeCacheStats(): { distinct: number; hits: number; misses: number } {
  return { distinct: known.size, hits, misses }
}

/** Loads a picture that a document names. The program's icons and pictures in vectors are read once a page. */
export async function loadPicture(address: string): Promise<Picture> {
  const source = pictureSource(address)
  if (!source) throw new Error(`No picture of this kind is shown: ${address.slice(0, 60)}`)
  if (source.kind === 'raster') return rasterPicture(source.url)

  const before = known.get(address)
  if (before) {
    hits++
    return before
  }
  misses++
  const loading =
    source.kind === 'svg'
      ? vectorPicture(source.text)
      : source.svg
        ? fetchText(source.path).then(vectorPicture)
        : rasterPicture(source.path)
  known.set(address, loading)
  // The next placement tries again.
  loading.catch(() => known.delete(address))
  return loading
}

/** The same for a sign: the one for a missing picture stands in for what cannot be shown. */
export async function loadSign(address: string): Promise<Picture> {
  try {
    return await loadPicture(address)
  } catch (error) {
    console.error('[cell] a picture cannot be shown', error)
    return loadPicture(MISSING_ICON.src!)
  }
}

/** Height of a picture as a share of its width; one that cannot be read gets a square sign. */
export async function tallnessOf(address = ''): Promise<number> {
  const { width, height } = await loadPicture(address).catch(() => ({ width: 1, height: 1 }))
  return height / width
}

/** The same for the notes' background, which may also lie on the web. */
export async function loadBackground(address: string): Promise<Picture> {
  return isWebAddress(address) ? rasterPicture(address) : loadPicture(address)
}

async function fetchText(path: string): Promise<string> {
  const answer = await fetch(path)
  if (!answer.ok) throw new Error(`${path}: ${answer.status}`)
  return answer.text()
}

async function vectorPicture(text: string): Promise<Picture> {
  const svg = sanitizeSvg(text)
  const image = await loadImage(`data:image/svg+xml;charset=utf-8,${encodeURIComponent(svgDocument(svg))}`)
  return { image, width: svg.width, height: svg.height, svg }
}

async function rasterPicture(address: string): Promise<Picture> {
  const image = await loadImage(address)
  return { image, width: image.naturalWidth, height: image.naturalHeight }
}

async function loadImage(address: string): Promise<HTMLImageElement> {
  const image = new Image()
  image.crossOrigin = 'anonymous'
  image.src = address
  await image.decode()
  return image
}

/** Pixels of the longer side: an icon is printed a centimetre wide. */
const ICON_PIXELS = 600

/** The picture in pixels, as data that PDF and SVG can hold. */
export function embeddedRaster(picture: Picture): string {
  const { image, width, height, svg } = picture
  if (!svg && !needsPlainPng(image.src)) return cleanDataUrl(image.src)
  const scale = svg ? ICON_PIXELS / Math.max(width, height) : 1
  return draw(image, width * scale, height * scale).toDataURL('image/png')
}

const printed = new WeakMap<Picture, { viewBox: string; content: string }>()

/** The picture's markup for an SVG that is printed, within its `viewBox`: vectors where they will do. */
export function printedMarkup(picture: Picture): { viewBox: string; content: string } {
  const known = printed.get(picture)
  if (known) return known
  const { svg, width, height } = picture
  const viewBox = svg?.viewBox ?? `0 0 ${width} ${height}`
  const [left, top] = viewBox.split(' ')
  const place = `x="${left}" y="${top}" width="${width}" height="${height}"`
  const content =
    svg && printsAlike(svg.content)
      ? svg.content
      : `<image ${place} xlink:href="${embeddedRaster(picture)}"/>`
  printed.set(picture, { viewBox, content })
  return { viewBox, content }
}
