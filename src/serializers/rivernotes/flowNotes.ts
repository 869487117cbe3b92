/*
 * Builds plain notes from the two note fields when their layout is not kept. Pictures are resolved
 * and counted, then added without repeats to a row that begins with the waypoint's own icons. The
 * text fragments are sorted into lines by their position and joined into a single text.
 * `arrangeImported` gets the row and the text before they replace the waypoint's notes, of which
 * only the icons remain.
 */
import type { IconElement, TextElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { arrangeImported } from '@/utils/drawing/notesLayout/arranged'
import { isControlGlyphHash, noteIcon } from './controls'
import { normalizeFpictureFlip } from './drawing/pictures'
import {
  apply,
  flattenCanvas,
  ftextLines,
  ftextSize,
  pointAttribute,
  type DrawnPrimitive,
} from './drawing/primitives'
import { RIVERNOTES_TEXT_COLOR_GREEN } from './elements/texts'
import type { RiverNotesImportSummary } from './importSummary'
import { hashFpictureElement } from './pictures/hash'
import { pictureIconSrc } from './pictures/pictureMap'
import { countPictures, resolvePicture } from './pictures/resolvePicture'
import type { RiverNotesWaypoint } from './section'
import { attributeOf } from './xml'

/** Notes that cannot be rebuilt as they are drawn: the pictures in a row, and all texts as one below. */
export function applyFlowNotes(
  waypoint: Waypoint,
  { canvases }: RiverNotesWaypoint,
  index: number,
  summary: RiverNotesImportSummary,
): void {
  const notes = flattenCanvas(canvases.notes)
  const leftNotes = flattenCanvas(canvases.leftnotes)
  // Anything but a picture gets an empty hash and is dropped, as are pictures without a hash and
  // the glyphs of controls.
  const pictures = [...notes, ...leftNotes].flatMap(({ element }) => {
    const hash = element.localName === 'fpicture' ? hashFpictureElement(element) : ''
    if (!hash || isControlGlyphHash(hash)) return []
    const src = pictureIconSrc(normalizeFpictureFlip(attributeOf(element, 'flip')), hash)
    return [resolvePicture(element, src, summary.passedThroughIconAssets)]
  })
  // Counting comes before repeats are removed, so a picture used twice is counted twice though it
  // is shown once.
  countPictures(pictures, index, summary)

  // Of those that repeat, one is enough.
  const own = waypoint.notes.elements.filter((element) => element.type === 'Icon')
  // Starting with the waypoint's own icons keeps a picture that maps to one of them from being
  // added again.
  const shown = new Set(own.map(({ src }) => src))
  const row: (IconElement | TextElement)[] = [...own]
  for (const { lettering, icon, art, hash } of pictures) {
    // Letters are compared by their text, own art by its hash and icons by their source. Two
    // different pictures that map to the same icon thus give one icon.
    const key = lettering ?? (art ? hash : icon?.src)
    if (!key || shown.has(key)) continue
    shown.add(key)
    // Letters stand between the icons, as they do in the file.
    row.push(lettering ? buildLetteringTextElement(lettering) : noteIcon(icon!))
  }
  // Lines are formed for each field separately, so texts at the same height in both fields do not
  // run together.
  const note = [...noteLines(notes), ...noteLines(leftNotes)].join('\n')
  const texts = note ? [buildNotesTextElement(note)] : []
  summary.textElementsImported += texts.length
  arrangeImported(row, texts, 'cross_country_dakar', { isAutomatic: true })
  waypoint.notes.elements = [...row, ...texts]
}

/**
 * Two letters get the least width of 34, three get 45.
 */
const buildLetteringTextElement = (text: string): TextElement => ({
  type: 'Text',
  eId: crypto.randomUUID(),
  text,
  fontSize: 24,
  fontSizeLocked: true,
  width: Math.max(34, 15 * text.length),
  maxWidth: 180,
  maxHeight: 100,
  color: RIVERNOTES_TEXT_COLOR_GREEN,
  z: 0,
})

const buildNotesTextElement = (text: string): TextElement => ({
  type: 'Text',
  eId: crypto.randomUUID(),
  text,
  maxWidth: 180,
  maxHeight: 100,
  x: 0,
  y: 0,
  z: 0,
})

interface Fragment {
  text: string
  x: number
  y: number
  size: number
}

/**
 * Brings a text into the coordinates of the whole drawing, so that fragments from different groups
 * can be compared. A missing position counts as the group's origin. The size uses the absolute
 * scale because a mirrored group has a negative one: 12 at -1.5 becomes 18.
 */
function fragmentOf({ element, matrix, scaleY }: DrawnPrimitive): Fragment[] {
  const text = element.localName === 'ftext' ? ftextLines(element).join(' ') : ''
  if (!text) return []
  const place = apply(matrix, pointAttribute(element, 'pos') ?? { x: 0, y: 0 })
  return [{ text, ...place, size: ftextSize(element) * Math.abs(scaleY) }]
}

/** The texts of a drawing as lines: those side by side belong to one. */
function noteLines(primitives: readonly DrawnPrimitive[]): string[] {
  const lines: Fragment[][] = []
  // Sorted from top to bottom, a fragment can only belong to the last line or begin a new one.
  for (const fragment of primitives.flatMap(fragmentOf).sort((a, b) => a.y - b.y || a.x - b.x)) {
    const line = lines.at(-1)
    const first = line?.[0]
    // The distance is taken from the line's first fragment, not the previous one, so a slanting
    // row cannot draw in the text below it step by step. With sizes 10 and 14 the limit is 7: a
    // fragment 6 lower still belongs to the line, one 7 lower does not.
    const isBeside = first && fragment.y - first.y < Math.max(fragment.size, first.size) / 2
    if (isBeside) line!.push(fragment)
    else lines.push([fragment])
  }
  // Within a line the fragments came in by height first, so they are sorted again from left to
  // right.
  return lines.map((line) =>
    line
      .sort((a, b) => a.x - b.x)
      .map(({ text }) => text)
      .join(' '),
  )
}
