/** Where a list differs from an earlier one: outside, both hold the same records. */
export interface ChangedStretch {
  /** Position of the first other record. */
  from: number
  /** In the list as it is now, the position after the last other one. */
  to: number
  /** Records that have come in, less those that have gone; what follows the stretch has moved by it. */
  shift: number
}

/**
 * Compares by identity: a record in a route is replaced, never changed. `Object.is` looks at the references
 * alone, where `===` would have every one of the records fetched from memory.
 */
export function changedStretch(before: readonly object[], now: readonly object[]): ChangedStretch {
  const shift = now.length - before.length
  const longest = Math.min(now.length, before.length)
  let from = 0
  while (from < longest && Object.is(now[from], before[from])) from++
  let to = now.length
  while (to > from && to - shift > from && Object.is(now[to - 1], before[to - 1 - shift])) to--
  return { from, to, shift }
}

/** The list to compare with next time. It fills the earlier one, as a new one of this size takes long to get. */
export function remembered<T extends object>(earlier: T[], now: readonly T[]): T[] {
  const middle = earlier.length >> 1
  // Points that are recorded come at the end and leave the others where they are.
  const isRecorded = earlier.length < now.length && Object.is(earlier[middle], now[middle])
  if (earlier.length !== now.length && !isRecorded) return now.slice()
  for (let i = 0; i < now.length; i++) if (!Object.is(earlier[i], now[i])) earlier[i] = now[i]!
  return earlier
}

/** A column of figures beside the list, as it stands after the change; those of the stretch are old ones. */
export function followStretch<
  T extends Float64Array<ArrayBuffer> | Int16Array<ArrayBuffer> | Uint8Array<ArrayBuffer>,
>(column: T, { from, to, shift }: ChangedStretch): T {
  if (shift === 0) return column
  const followed = new (column.constructor as new (size: number) => T)(column.length + shift)
  followed.set(column.subarray(0, from))
  followed.set(column.subarray(to - shift), to)
  return followed
}
