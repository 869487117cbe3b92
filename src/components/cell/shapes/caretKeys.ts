import { IText } from 'fabric'
import { IS_MAC } from '@/constants'

type End = 'selectionStart' | 'selectionEnd'
type Direction = 'Left' | 'Right'

/** Where a key takes one end of the selection: by letters, words or lines, as in every other program. */
export function caretAfter(
  text: IText,
  at: number,
  direction: Direction,
  { key, altKey, ctrlKey, metaKey }: Pick<KeyboardEvent, 'key' | 'altKey' | 'ctrlKey' | 'metaKey'>,
): number {
  const isLineKey = key === 'Home' || key === 'End'
  if (isLineKey && (ctrlKey || metaKey)) return direction === 'Left' ? 0 : text.text.length
  if (isLineKey || metaKey) {
    // Lines as they are seen: most of them end where the box does.
    const { lineIndex, charIndex } = text.get2DCursorLocation(at)
    return direction === 'Left' ? at - charIndex : at - charIndex + text._textLines[lineIndex]!.length
  }
  if (IS_MAC ? altKey : ctrlKey) return text[`findWordBoundary${direction}`](at)
  return direction === 'Left' ? at - 1 : at + 1
}

IText.prototype._move = function (event: KeyboardEvent, end: End, direction: Direction): boolean {
  const before = this[end]
  this[end] = Math.min(Math.max(0, caretAfter(this, before, direction, event)), this.text.length)
  return this[end] !== before
}

/** A plain arrow key only ends a selection; every other key also goes where it leads. */
for (const direction of ['Left', 'Right'] as const) {
  const method = `moveCursor${direction}WithoutShift` as const
  const original = IText.prototype[method]
  IText.prototype[method] = function (event: KeyboardEvent): boolean {
    const goesOn = !event.key.startsWith('Arrow') || event.ctrlKey || event.altKey || event.metaKey
    const hadSelection = this.selectionStart !== this.selectionEnd
    if (goesOn && hadSelection)
      this.selectionStart = this.selectionEnd = direction === 'Left' ? this.selectionStart : this.selectionEnd
    // At the end of the text the caret stays, but the selection has gone.
    return original.call(this, event) || hadSelection
  }
}
