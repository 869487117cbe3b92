const CONTROL_CHARS = /[\x00-\x08\x0B\x0C\x0E-\x1F\x7F-\x9F]/g

/** Text from the clipboard as a field may hold it. */
export function sanitizePastedText(text: string, multiLine = false): string {
  return (multiLine ? text : text.replace(/[\r\n\t]/g, ' ')).replace(CONTROL_CHARS, '')
}

/** Replaces a part of a field's text; only the inserted text is cut to the field's length. */
export function spliceWithMaxLength(
  value: string,
  insert: string,
  start: number,
  end: number,
  maxLength = 0,
): string {
  const before = value.slice(0, start)
  const after = value.slice(end)
  const room = maxLength > 0 ? Math.max(0, maxLength - before.length - after.length) : insert.length
  return before + insert.slice(0, room) + after
}
