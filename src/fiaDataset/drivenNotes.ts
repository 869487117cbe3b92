import type { Format } from '@/model/types'
import { listOf, numberOf, type Fields } from '@/utils/data/unknownFields'

/** Kilometres; the distances of a file are rounded. */
const ROUNDING = 0.0015

const isSame = (a: number, b: number): boolean => Math.abs(a - b) < ROUNDING

/** A roadbook note on the way along its section. */
export interface DrivenNote {
  note: Fields
  /** Kilometres from the note before, or from the start of the section. */
  leg: number
  /** The odometer restarts right here, as at the exit of a regroup. */
  opensSection: boolean
}

interface Stated {
  note: Fields
  total: number
  leg: number
}

/**
 * The distances begin on the note itself, not behind the one before, which may lie at the same place: at the stage of a
 * road rally, and at the exit of a regroup, behind its entrance.
 */
function opensItself({ note, total, leg }: Stated, before: Stated, format: Format): boolean {
  const has = (one: Fields, token: string) => listOf(one.tokens).includes(token)
  if (!isSame(total, 0)) return false
  if (!isSame(leg, 0) || (format === 'road_rally' && has(note, 'dss'))) return true
  return has(note, 'timecontrol') && has(before.note, 'timecontrol')
}

/**
 * A section's notes in the order in which they are driven, `offset` kilometres after the start of the event. Their
 * totals restart where the odometer does. No tag of a dataset says where it is reset, so those notes get a token:
 * the next one's total is its leg alone.
 */
export function drivenNotes(notes: readonly Fields[], offset: number, format: Format): DrivenNote[] {
  const stated = notes.map((note): Stated => ({
    note,
    total: numberOf(note.kmTotal) ?? 0,
    leg: numberOf(note.kmDelta) ?? 0,
  }))
  // Some programs may write the total in both places.
  const statesLegs = stated.some(({ total, leg }) => leg > 0 && !isSame(total, leg))
  const restarts = (one: Stated | undefined, before: Stated | undefined): boolean =>
    statesLegs &&
    one !== undefined &&
    before !== undefined &&
    !isSame(one.total, before.total + one.leg) &&
    (isSame(one.total, 0) || isSame(one.total, one.leg))
  const isInOrder = stated.every((one, i) => {
    const before = stated[i - 1]
    return !before || one.total > before.total - ROUNDING || restarts(one, before)
  })
  const driven = isInOrder ? stated : stated.toSorted((a, b) => a.total - b.total)
  return driven.map((one, i) => {
    const [before, next] = [driven[i - 1], driven[i + 1]]
    const isRestart = restarts(one, before)
    const isReset = restarts(next, one) && one.total > ROUNDING && !opensItself(next!, one, format)
    return {
      note: isReset ? { ...one.note, tokens: [...listOf(one.note.tokens), 'reset'] } : one.note,
      leg: isRestart ? one.leg : Math.max(0, one.total - (before?.total ?? offset)),
      opensSection: isRestart && opensItself(one, before!, format),
    }
  })
}
