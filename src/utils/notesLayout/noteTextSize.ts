import type { TextElement } from '../../model/elements'

const BIG = 34
const MEDIUM = 24
export const SMALL_NOTE_TEXT = 18

const BIG_MAX_LENGTH = 18
const MEDIUM_MAX_LENGTH = 45
/** What a line break adds to a text's length. */
const NEWLINE_LENGTH = 15
/** Lines of a medium text beside icons when the room is not known. */
const MAX_MEDIUM_LINES = 3

const CHAR_WIDTH_RATIO = 0.5
/** Height of a note's line as a share of the font size. */
export const LINE_BOX_RATIO = 0.9

/** True for the plain notes that take their size from what they say. */
export function sizesItself(note: Partial<TextElement>): boolean {
  return (
    !note.capStatic &&
    !note.smartTag &&
    !note.fontSizeLocked &&
    note.editable !== false &&
    !note.src?.includes('${')
  )
}

/** Lines that a text takes in a box of this width, by an average letter. */
export function estimateWrappedLines(content: string, fontSize: number, boxWidth: number): number {
  const room = Math.max(1, Math.floor(boxWidth / (fontSize * CHAR_WIDTH_RATIO)))
  let lines = 0
  for (const paragraph of content.split('\n')) {
    let length = 0
    for (const word of paragraph.split(/\s+/).filter(Boolean)) {
      if (length === 0) length = word.length
      else if (length + 1 + word.length <= room) length += 1 + word.length
      else {
        lines++
        length = word.length
      }
      for (; length > room; length -= room) lines++
    }
    lines++
  }
  return Math.max(1, lines)
}

/** Short notes print large; a long one prints as large as its room allows. */
export function pickNoteTextFontSize(
  content: string | undefined,
  hasIcons: boolean,
  boxWidth = 180,
  availableHeight?: number,
): number {
  const text = content ?? ''
  if (hasIcons) {
    const lines = estimateWrappedLines(text, MEDIUM, boxWidth)
    const fits =
      availableHeight !== undefined && availableHeight > 0
        ? lines * MEDIUM * LINE_BOX_RATIO <= availableHeight
        : lines <= MAX_MEDIUM_LINES
    return fits ? MEDIUM : SMALL_NOTE_TEXT
  }
  const length = text.trim().length + NEWLINE_LENGTH * (text.split('\n').length - 1)
  if (length <= BIG_MAX_LENGTH) return BIG
  return length <= MEDIUM_MAX_LENGTH ? MEDIUM : SMALL_NOTE_TEXT
}
