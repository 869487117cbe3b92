/** Byte order marks, or the "<" of a document without one. */
const MARKS: [encoding: string, ...bytes: number[]][] = [
  ['utf-16le', 0xff, 0xfe],
  ['utf-16be', 0xfe, 0xff],
  ['utf-16le', 0x3c, 0x00],
  ['utf-16be', 0x00, 0x3c],
]

function decoder(encoding: string): TextDecoder {
  try {
    return new TextDecoder(encoding)
  } catch {
    return new TextDecoder()
  }
}

/** All letters past ASCII are broken: the file comes from a program that knows no UTF-8. */
function isLegacy(text: string, bytes: Uint8Array): boolean {
  if (!text.includes('\ufffd') || /[\u0080-\ufffc]/.test(text)) return false
  // A letter that was broken before the file was written stands there as one.
  return !new TextDecoder('latin1').decode(bytes).includes('\u00ef\u00bf\u00bd')
}

/** A file's text. Its byte order mark or XML declaration tells the encoding; otherwise it is UTF-8. */
export function decodeText(bytes: Uint8Array): string {
  const marked = MARKS.find(([, ...mark]) => mark.every((byte, index) => bytes[index] === byte))
  const start = new TextDecoder('latin1').decode(bytes.subarray(0, 100))
  const declared = /^\s*<\?xml[^>]*\sencoding\s*=\s*["']([\w-]+)["']/.exec(start)?.[1] ?? 'utf-8'
  // A declaration that could be read byte by byte is wrong about two bytes a letter.
  const encoding = marked?.[0] ?? (/^(utf-?16|ucs)/i.test(declared) ? 'utf-8' : declared)
  const text = decoder(encoding).decode(bytes)
  return !marked && isLegacy(text, bytes) ? decoder('windows-1252').decode(bytes) : text
}
