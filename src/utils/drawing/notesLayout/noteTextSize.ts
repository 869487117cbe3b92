import type { TextElement } from '@/model/elements'

const NOTE_TEXT_SIZE_BIG = 34
const NOTE_TEXT_SIZE_MEDIUM = 24
export const NOTE_TEXT_SIZE_SMALL = 18

const NOTE_TEXT_BIG_MAX_CHARS = 18
const NOTE_TEXT_MEDIUM_MAX_CHARS = 45
/** What a line break adds to a text's length. */
const NOTE_TEXT_NEWLINE_WEIGHT = 15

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

/** Short notes print large, if there is room for that. */
export function pickNoteTextFontSize(content: string | undefined, hasIcons: boolean): number {
  const text = content ?? ''
  if (hasIcons) return NOTE_TEXT_SIZE_MEDIUM
  const length = text.trim().length + NOTE_TEXT_NEWLINE_WEIGHT * (text.split('\n').length - 1)
  if (length <= NOTE_TEXT_BIG_MAX_CHARS) return NOTE_TEXT_SIZE_BIG
  return length <= NOTE_TEXT_MEDIUM_MAX_CHARS ? NOTE_TEXT_SIZE_MEDIUM : NOTE_TEXT_SIZE_SMALL
}
