/*
 * Draws a waypoint's row as a list of SVG parts and writes them into a PDF. Drawing is
 * asynchronous and needs no PDF; writing is synchronous and needs one. In between, the pictures of
 * a part are kept beside its SVG under names, with numbered placeholders where they belong, and
 * renderRow puts the addresses of the PDF's forms there. The names depend on the markup alone, so
 * a picture has the same one in every row.
 */
import type { DrawnCell } from '@/components/cell/drawCell'
import { loadSign } from '@/components/cell/pictures'
import { drawRow, type RowDrawing } from '@/components/list/drawRow'
import { tulipWidthFor } from '@/formatGeometry'
import type { Route, Waypoint } from '@/model/types'
import type { PdfWriter } from '@/utils/pdf/pdfWriter'
import { PIXEL } from '@/utils/print/pageLayout'
import { nameOf, printableMarkup } from './printedPictures'

/** A drawing in a row, with the pictures that it shows by name. */
interface Part {
  /**
   * Holds {picture N} wherever a picture belongs, N being its index in the list below.
   */
  svg: string
  pictures: { name: string; width: number; height: number; markup: string }[]
  /** From the row's left edge, in points. */
  x: number
  scale: number
}

/** A row ready to be written into a PDF, the lowest part first. */
export type PrintedRow = Part[]

interface RowOptions extends RowDrawing {
  hideOrdinal?: boolean
}

/** Left edges of the cells, in the row's pixels. */
const TULIP = { cross_country: 137, road_rally: 84 }
const ROAD_RALLY_NOTES = 291.5
const ORGANIZER_NOTES = 543

/** Draws a waypoint's row for print. It need not be in the list. */
export async function drawPrintedRow(
  route: Route,
  waypoint: Waypoint,
  { hideOrdinal, ...options }: RowOptions = {},
): Promise<PrintedRow> {
  const { tulip, notes, organizerNotes, foreground } = await drawRow(route, waypoint, options)
  const format = route.current_style
  const isRoadRally = format === 'road_rally'
  // Road-rally rows keep their ordinals whatever hideOrdinal says.
  if (hideOrdinal && !isRoadRally) foreground.querySelectorAll('.ordinal').forEach((part) => part.remove())
  return [
    cellPart(tulip, isRoadRally ? TULIP.road_rally : TULIP.cross_country),
    cellPart(notes, isRoadRally ? ROAD_RALLY_NOTES : 136 + tulipWidthFor(format)),
    ...(organizerNotes ? [cellPart(organizerNotes, ORGANIZER_NOTES)] : []),
    await foregroundPart(foreground),
  ]
}

/** Writes the row with its top left corner here. */
export function renderRow(pdf: PdfWriter, row: PrintedRow, x: number, y: number): void {
  for (const part of row) {
    const addresses = part.pictures.map(({ name, markup, ...size }) => pdf.form(name, size, () => markup))
    // The numbers start at 0 in each part, so they are looked up among this part's addresses only.
    const svg = part.svg.replace(/\{picture (\d+)\}/g, (_, index: string) => addresses[Number(index)]!)
    pdf.svg(svg, x + part.x, y, part.scale)
  }
}

const PICTURE =
  /<svg x="([-\d.e]+)" y="([-\d.e]+)" width="([-\d.e]+)" height="([-\d.e]+)" viewBox="([-\d.e ]+)">/

/**
 * Cuts each nested picture out of the cell's SVG and puts an image of the same place and size
 * there. The search goes on behind the picture that was cut out, so whatever is nested inside it
 * stays in its markup.
 */
function cellPart(cell: DrawnCell, x: number): Part {
  const pictures: Part['pictures'] = []
  let rest = cell.svg()
  let svg = ''
  for (let found = PICTURE.exec(rest); found; found = PICTURE.exec(rest)) {
    const [opening, left, top, width, height, viewBox] = found
    const start = found.index + opening.length
    const end = closingTag(rest, start)
    const markup = `<svg width="${width}" height="${height}" viewBox="${viewBox}">${rest.slice(start, end)}</svg>`
    svg +=
      rest.slice(0, found.index) +
      `<image x="${left}" y="${top}" width="${width}" height="${height}" xlink:href="{picture ${pictures.length}}"/>`
    pictures.push({ name: nameOf(markup), width: Number(width), height: Number(height), markup })
    rest = rest.slice(end + '</svg>'.length)
  }
  // The offset is in row pixels, while the drawing is written at half that scale: two of its units
  // make one row pixel.
  return { svg: svg + rest, pictures, x: x * PIXEL, scale: PIXEL / 2 }
}

/** Where the `<svg>` ends whose content starts here. */
function closingTag(text: string, start: number): number {
  const tag = /<(\/?)svg\b/g
  tag.lastIndex = start
  // Depth starts at 1 for the picture itself. A nested svg takes it to 2 and back to 1, and the
  // closing tag that brings it to 0 is the one wanted.
  for (let depth = 1; ;) {
    const found = tag.exec(text)
    // With no closing tag, everything up to the end counts as content.
    if (!found) return text.length
    depth += found[1] ? -1 : 1
    if (!depth) return found.index
  }
}

async function foregroundPart(foreground: SVGSVGElement): Promise<Part> {
  const pictures = await Promise.all(
    Array.from(foreground.querySelectorAll('image'), async (image, index) => {
      const picture = await loadSign(image.getAttribute('xlink:href') ?? '')
      image.setAttribute('xlink:href', `{picture ${index}}`)
      const markup = printableMarkup(picture)
      return { name: nameOf(markup), width: picture.width, height: picture.height, markup }
    }),
  )
  // Serialised only now, when every image carries its placeholder.
  const svg = new XMLSerializer().serializeToString(foreground).replace(/<!--.*?-->/gs, '')
  return { svg, pictures, x: 0, scale: PIXEL }
}
