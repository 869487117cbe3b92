import type { Actor } from './document'
import { VL_ACTOR } from './identity'

/** Bytes of a route point in the file without its author, who is written twice. */
const COMPACT_POINT = 314
const INDENTED_POINT = 586

const MB = 1024 * 1024

export function bytesPerPoint({ systemId, displayName, userId = '' }: Actor, pretty = false): number {
  const letters = systemId.length + displayName.length + userId.length
  return (pretty ? INDENTED_POINT : COMPACT_POINT) + 2 * letters
}

const largeSize = (bytes: number): string =>
  bytes >= MB ? `${(bytes / MB).toFixed(1)} MB` : `${Math.round(bytes / 1024)} KB`

/** The points decide a dataset's size, since each one is written as an entity. */
export function estimateGeometrySize(
  points: number,
  { pretty = false, actor = VL_ACTOR }: { pretty?: boolean; actor?: Actor } = {},
): { bytes: number; readable: string } {
  const bytes = Math.round(points * bytesPerPoint(actor, pretty))
  return { bytes, readable: largeSize(bytes) }
}

export const readableSize = (bytes: number): string => (bytes >= 1024 ? largeSize(bytes) : `${bytes} bytes`)

/** A text's bytes in a file, without a second copy of a text that has millions. */
export function utf8Length(text: string): number {
  let bytes = text.length
  // Letters outside the basic plane are two halves here and four bytes there.
  for (const [letter] of text.matchAll(/[^\0-\x7f]/g))
    bytes += /[\x80-\u07ff\ud800-\udfff]/.test(letter) ? 1 : 2
  return bytes
}
