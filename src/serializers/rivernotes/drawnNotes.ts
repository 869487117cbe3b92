import type { IconElement, LayeredElement, PathStep } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { covers } from '@/utils/drawing/measure/boxes'
import { placeNotes, type Note } from '@/utils/drawing/notesLayout/flow'
import { boxOfText } from '@/utils/drawing/notesLayout/storedTexts'
import { boxOf, drawnIcon } from '@/utils/drawing/measure/iconBox'
import { isControlGlyphHash } from './controls'
import { parseDrawnNotes } from './drawing/parseDrawnNotes'
import { NOTES_FRAME } from './drawing/primitives'
import { lineElement, placePicture, symbolsAndTexts } from './elements/cellElements'
import { clampElementsToCanvas, shrinkToFit, textRenderBox } from './elements/geometry'
import type { RiverNotesImportSummary } from './importSummary'
import { hashFpictureElement } from './pictures/hash'
import { countPictures } from './pictures/resolvePicture'
import type { RiverNotesWaypoint } from './section'
import { allNamed, attributeOf } from './xml'

/** The waypoint's own icons, small and in the lower right corner of the drawing. */
const NOTE_CORNER_ICON_SIZE = 36
const NOTE_CORNER_MARGIN = 2
const NOTE_CORNER_STEP = 40
const NOTE_CORNER_ROW = 4

/**
 * Rebuilds the notes as they are drawn, with what the controls have put there in the corner. False, and
 * nothing done, when a text of the drawing would be missing.
 */
export function applyDrawnNotesArt(
  waypoint: Waypoint,
  { canvases }: RiverNotesWaypoint,
  index: number,
  summary: RiverNotesImportSummary,
): boolean {
  const canvas = [...canvases.notes, ...canvases.leftnotes]
  const drawn = parseDrawnNotes(canvas)
  const captions = allNamed(canvas, 'ftext').filter((text) => attributeOf(text, 'text').trim())
  const consumed = [...drawn.boxedDanger, ...drawn.capHeadings].reduce(
    (sum, { consumedTextCount }) => sum + consumedTextCount,
    drawn.lessVisible.length,
  )
  if (drawn.texts.length + consumed < captions.length) return false

  const pictures = drawn.pictures
    .filter(({ element }) => {
      const hash = hashFpictureElement(element)
      return hash && !isControlGlyphHash(hash)
    })
    .map((picture) => placePicture(picture, drawn.arrowStrokes, summary.passedThroughIconAssets))
  const { symbols, texts } = symbolsAndTexts(drawn)
  const elements: LayeredElement[] = [
    ...drawn.lines.map(lineElement),
    ...pictures.flatMap(({ element }) => element ?? []),
    ...symbols,
    ...texts,
  ]
  if (!elements.length) return false
  fitDrawnNotesToCanvas(elements)
  countPictures(pictures, index, summary)
  summary.iconsMapped += symbols.length
  summary.textElementsImported += texts.length

  const own = waypoint.notes.elements.filter((element) => element.type === 'Icon')
  // The corner itself is where the row prints the number of a control.
  const first = waypoint.waypointIcon ? 1 : 0
  own.forEach((icon, position) => moveToCorner(icon, first + position))
  setApart(elements, own)
  waypoint.notes.elements = [...elements, ...own]
  waypoint.notes.elements.forEach((element, z) => (element.z = z))
  return true
}

/** Along the lower edge from the right, then in a row above. */
function moveToCorner(icon: IconElement, position: number): void {
  const half = NOTE_CORNER_MARGIN + NOTE_CORNER_ICON_SIZE / 2
  icon.w = icon.h = NOTE_CORNER_ICON_SIZE
  icon.x = NOTES_FRAME.width - half - NOTE_CORNER_STEP * (position % NOTE_CORNER_ROW)
  icon.y = NOTES_FRAME.height - half - NOTE_CORNER_STEP * Math.floor(position / NOTE_CORNER_ROW)
}

/** How far a drawing may reach out of the cell before it is moved to its middle. */
const NOTE_BLOCK_OVERFLOW_TOLERANCE = 3
const WIDEST_TEXT = 153

function fitDrawnNotesToCanvas(elements: readonly LayeredElement[]): void {
  const { width } = NOTES_FRAME
  const xs = elements.flatMap(edgesOf)
  const [min, max] = [Math.min(...xs), Math.max(...xs)]
  if (min < -NOTE_BLOCK_OVERFLOW_TOLERANCE || max > width + NOTE_BLOCK_OVERFLOW_TOLERANCE) {
    const dx = (width - (max - min)) / 2 - min
    for (const element of elements) moveBy(element, dx)
  }
  const texts = elements.filter((element) => element.type === 'Text')
  for (const text of texts) if (shrinkToFit(text, WIDEST_TEXT)) text.x = width / 2
  clampElementsToCanvas(elements, NOTES_FRAME)
}

/** How far the boxes of two lines that are set close reach into each other, in font sizes. */
const CLOSE = 0.2

/**
 * Of texts in one place, as the two fields have them at times, the later ones go where there is room; so do those
 * under the icons in the corner. All stay in the order in which they are read.
 */
function setApart(elements: readonly LayeredElement[], cornerIcons: readonly IconElement[]): void {
  const area = { left: 0, top: 0, right: NOTES_FRAME.width, bottom: NOTES_FRAME.height }
  const boxesOf = (icons: readonly IconElement[]) => icons.map((icon) => boxOf(drawnIcon(icon)))
  const corner = boxesOf(cornerIcons)
  const symbols = boxesOf(elements.filter((element) => element.type === 'Icon'))
  const notes: Note[] = []
  for (const element of elements) {
    if (element.type !== 'Text') continue
    const { eId, text: content, x = 0, y = 0, width = 0, fontSize = 18 } = element
    const home = { x, y, width: Number(width), fontSize, lineHeight: 1.25 }
    const seen = boxOfText(home, content)
    const inner = { ...seen, top: seen.top + CLOSE * fontSize, bottom: seen.bottom - CLOSE * fontSize }
    const isCovered = [...corner, ...notes.map((note) => note.seen)].some((one) => covers(one, inner))
    notes.push({ eId, content, home, seen, stays: !isCovered })
  }
  if (notes.every(({ stays }) => stays)) return
  const places = placeNotes(notes, area, [...corner, ...symbols])
  for (const element of elements)
    if (element.type === 'Text') Object.assign(element, places?.get(element.eId))
}

const pathXs = (path: readonly PathStep[]) => path.flatMap((step) => (step[0] === 'Z' ? [] : [step[1]]))

function edgesOf(element: LayeredElement): number[] {
  if (element.type === 'Line') return pathXs(element.path)
  if (element.type !== 'Icon' && element.type !== 'Text') return []
  const half = (element.type === 'Text' ? textRenderBox(element).w : (element.w ?? 0)) / 2
  return [element.x! - half, element.x! + half]
}

function moveBy(element: LayeredElement, dx: number): void {
  if (element.type === 'Line') element.left! += dx
  else element.x! += dx
}
