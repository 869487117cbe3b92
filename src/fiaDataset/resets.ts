import { listOf, numberOf, type Fields } from '@/utils/data/unknownFields'

/** Kilometres; the distances of a file are rounded. */
const ROUNDING = 0.0015

const isSame = (a: number, b: number): boolean => Math.abs(a - b) < ROUNDING

/**
 * A section's roadbook notes, with a token where the odometer is reset. No tag of a dataset says so: it shows
 * in the next note's distance, which is its leg alone.
 */
export function withResets(notes: readonly Fields[]): Fields[] {
  const distances = notes.map(({ kmTotal, kmDelta }) => ({
    total: numberOf(kmTotal) ?? 0,
    leg: numberOf(kmDelta) ?? 0,
  }))
  const goesOn = ({ total, leg }: { total: number; leg: number }, i: number): boolean =>
    total > leg && isSame(total, (distances[i - 1]?.total ?? 0) + leg)
  // Some programs may write the total in both places.
  if (!distances.some(goesOn)) return [...notes]
  return notes.map((note, i) => {
    const next = distances[i + 1]
    const isReset =
      next && next.leg > ROUNDING && isSame(next.total, next.leg) && distances[i]!.total > ROUNDING
    return isReset ? { ...note, tokens: [...listOf(note.tokens), 'reset'] } : note
  })
}
