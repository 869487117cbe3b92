import type { Frame } from './packing'

/**
 * A value as one binary frame: a zero, then the long texts and the byte arrays of the value, a JSON text that
 * names them by number, and that text's length. So they cross unescaped.
 */

const LONG_TEXT = 1 << 16

/** So many characters of a long text are encoded at a time: for larger arrays the browser has to fetch memory. */
const PIECE = 1 << 18

/** A byte order mark is a part of the text, such as that of a table for a spreadsheet. */
const utf8 = new TextDecoder('utf-8', { ignoreBOM: true })

type Part = string | Frame

const isHalfCharacter = (text: string, end: number) => /[\uD800-\uDBFF]/.test(text.charAt(end - 1))

function* piecesOf(part: Part): Generator<Frame> {
  if (typeof part !== 'string') return yield part
  // Many times faster than `encode`, which finds its room bit by bit.
  const room = new Uint8Array(3 * Math.min(part.length, PIECE + 1))
  for (let start = 0, end = 0; start < part.length; start = end) {
    end = start + PIECE
    if (isHalfCharacter(part, end)) end++
    yield room.slice(0, new TextEncoder().encodeInto(part.slice(start, end), room).written)
  }
}

/** Stands in the JSON text for what JSON cannot say; no record of the program has such a key. */
const MARK = '\u0000'

type Mark = { [MARK]: 'none' } | { [MARK]: 'text' | 'bytes'; part: number }

const isMark = (value: object): value is Mark => MARK in value

function pack(value: unknown, parts: Part[]): unknown {
  if (value === undefined) return { [MARK]: 'none' }
  if (typeof value === 'string' && value.length > LONG_TEXT)
    return { [MARK]: 'text', part: parts.push(value) - 1 }
  if (typeof value !== 'object' || value === null) return value
  if (value instanceof ArrayBuffer)
    return { [MARK]: 'bytes', part: parts.push(new Uint8Array(value.slice(0))) - 1 }
  if (ArrayBuffer.isView(value)) {
    const bytes = new Uint8Array(value.buffer, value.byteOffset, value.byteLength)
    return { [MARK]: 'bytes', part: parts.push(bytes.slice()) - 1 }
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

/** A frame that is still to be made: a long text takes a while. */
export interface Draft {
  /** About as many bytes as the frame will have. */
  size: number
  pieces(): Iterable<Frame>
}

export function draftFrame(value: unknown): Draft {
  const parts: Part[] = []
  const packed = pack(value, parts)
  return {
    size: parts.reduce((sum, part) => sum + part.length, 0),
    *pieces() {
      yield new Uint8Array(1)
      const lengths: number[] = []
      for (const part of parts) {
        let length = 0
        for (const piece of piecesOf(part)) {
          length += piece.length
          yield piece
        }
        lengths.push(length)
      }
      const text = new TextEncoder().encode(JSON.stringify([packed, lengths]))
      yield text
      yield new Uint8Array(Uint32Array.of(text.length).buffer)
    },
  }
}

export function wholeFrame(draft: Draft): Frame {
  const pieces = [...draft.pieces()]
  const frame = new Uint8Array(pieces.reduce((sum, piece) => sum + piece.length, 0))
  let at = 0
  for (const piece of pieces) {
    frame.set(piece, at)
    at += piece.length
  }
  return frame
}

export const encodeFrame = (value: unknown): Frame => wholeFrame(draftFrame(value))

export function decodeFrame(frame: Uint8Array): unknown {
  const end = frame.length - 4
  const length = new DataView(frame.buffer, frame.byteOffset + end).getUint32(0, true)
  const [packed, lengths] = JSON.parse(utf8.decode(frame.subarray(end - length, end))) as [unknown, number[]]
  let at = 1
  const parts = lengths.map((partLength) => frame.subarray(at, (at += partLength)))
  return unpack(packed, parts)
}
