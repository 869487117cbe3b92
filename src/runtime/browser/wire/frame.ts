/**
 * A value as one binary frame: the length of a JSON text, the text, then the long texts and the byte
 * arrays of the value, which the text names by number. So they cross unescaped.
 */

const LONG_TEXT = 1 << 16

/** A byte order mark is a part of the text, such as that of a table for a spreadsheet. */
const utf8 = new TextDecoder('utf-8', { ignoreBOM: true })

/** Many times faster on a long text than `encode`, which finds its room bit by bit. */
function toBytes(text: string): Uint8Array {
  const room = new Uint8Array(text.length * 3)
  return room.subarray(0, new TextEncoder().encodeInto(text, room).written)
}

/** Stands in the JSON text for what JSON cannot say; no record of the program has such a key. */
const MARK = '\u0000'

type Mark = { [MARK]: 'none' } | { [MARK]: 'text' | 'bytes'; part: number }

const isMark = (value: object): value is Mark => MARK in value

function pack(value: unknown, parts: Uint8Array[]): unknown {
  if (value === undefined) return { [MARK]: 'none' }
  if (typeof value === 'string' && value.length > LONG_TEXT)
    return { [MARK]: 'text', part: parts.push(toBytes(value)) - 1 }
  if (typeof value !== 'object' || value === null) return value
  if (value instanceof ArrayBuffer) return { [MARK]: 'bytes', part: parts.push(new Uint8Array(value)) - 1 }
  if (ArrayBuffer.isView(value)) {
    const bytes = new Uint8Array(value.buffer, value.byteOffset, value.byteLength)
    return { [MARK]: 'bytes', part: parts.push(bytes) - 1 }
  }
  if (Array.isArray(value)) return value.map((item) => pack(item, parts))
  if ('toJSON' in value) return value
  return Object.fromEntries(
    Object.entries(value)
      .filter(([, field]) => field !== undefined)
      .map(([key, field]) => [key, pack(field, parts)]),
  )
}

function unpack(value: unknown, parts: Uint8Array[]): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map((item) => unpack(item, parts))
  if (!isMark(value))
    return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, unpack(field, parts)]))
  if (value[MARK] === 'none') return undefined
  const part = parts[value.part] ?? new Uint8Array()
  return value[MARK] === 'text' ? utf8.decode(part) : part.slice()
}

export function encodeFrame(value: unknown): Uint8Array<ArrayBuffer> {
  const parts: Uint8Array[] = []
  const packed = pack(value, parts)
  const text = new TextEncoder().encode(JSON.stringify([packed, parts.map((part) => part.length)]))
  const frame = new Uint8Array(parts.reduce((sum, part) => sum + part.length, 4 + text.length))
  new DataView(frame.buffer).setUint32(0, text.length)
  frame.set(text, 4)
  let at = 4 + text.length
  for (const part of parts) {
    frame.set(part, at)
    at += part.length
  }
  return frame
}

export function decodeFrame(frame: Uint8Array): unknown {
  const length = new DataView(frame.buffer, frame.byteOffset).getUint32(0)
  const text = utf8.decode(frame.subarray(4, 4 + length))
  const [packed, lengths] = JSON.parse(text) as [unknown, number[]]
  let at = 4 + length
  const parts = lengths.map((partLength) => frame.subarray(at, (at += partLength)))
  return unpack(packed, parts)
}
