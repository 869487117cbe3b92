import type { TextElement } from '../../../model/elements'

const NOTE_TEXT_SIZE_BIG = 34
const NOTE_TEXT_SIZE_MEDIUM = 24
export const NOTE_TEXT_SIZE_SMALL = 18

const NOTE_TEXT_BIG_MAX_CHARS = 18
const NOTE_TEXT_MEDIUM_MAX_CHARS = 45
/** What a line break adds to a text's length. */
const NOTE_TEXT_NEWLINE_WEIGHT = 15
/** Lines of a medium text beside icons when the room is not known. */
const NOTE_TEXT_ICON_MAX_MEDIUM_LINES = 3

const NOTE_TEXT_CHAR_WIDTH_RATIO = 0.5
/** Height of a note's line as a share of the font size. */
export const NOTE_TEXT_LINE_BOX_RATIO = 0.9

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
  const room = Math.max(1, Math.floor(boxWidth / (fontSize * NOTE_TEXT_CHAR_WIDTH_RATIO)))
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
    const lines = estimateWrappedLines(text, NOTE_TEXT_SIZE_MEDIUM, boxWidth)
    const fits =
      availableHeight !== undefined && availableHeight > 0
        ? lines * NOTE_TEXT_SIZE_MEDIUM * NOTE_TEXT_LINE_BOX_RATIO <= availableHeight
        : lines <= NOTE_TEXT_ICON_MAX_MEDIUM_LINES
    return fits ? NOTE_TEXT_SIZE_MEDIUM : NOTE_TEXT_SIZE_SMALL
  }
  const length = text.trim().length + NOTE_TEXT_NEWLINE_WEIGHT * (text.split('\n').length - 1)
  if (length <= NOTE_TEXT_BIG_MAX_CHARS) return NOTE_TEXT_SIZE_BIG
  return length <= NOTE_TEXT_MEDIUM_MAX_CHARS ? NOTE_TEXT_SIZE_MEDIUM : NOTE_TEXT_SIZE_SMALL
}
