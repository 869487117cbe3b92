import type { Bytes, ByteSource } from './platformAPI'

/** Exactly the bytes that the source covers, in a buffer of their own. */
export function exactBytes(source: ByteSource): Bytes {
  if (source instanceof ArrayBuffer) return new Uint8Array(source)
  const { buffer, byteOffset, byteLength } = source
  if (buffer instanceof ArrayBuffer && byteLength === buffer.byteLength) return new Uint8Array(buffer)
  return new Uint8Array(buffer, byteOffset, byteLength).slice()
}

export const isByteSource = (value: unknown): value is ByteSource =>
  value instanceof ArrayBuffer || ArrayBuffer.isView(value)

/**
 * A copy that can leave the page: reactive values become plain records and lists, byte views exact
 * byte arrays, and functions stay behind.
 */
export function plainValue(value: unknown): unknown {
  if (typeof value === 'function') return undefined
  if (typeof value !== 'object' || value === null) return value
  if (isByteSource(value)) return exactBytes(value)
  if (Array.isArray(value)) return value.map(plainValue)
  if (value instanceof Date) return value.toISOString()
  const record: Record<string, unknown> = {}
  for (const [key, field] of Object.entries(value)) {
    const plain = plainValue(field)
    if (plain !== undefined) record[key] = plain
  }
  return record
}
