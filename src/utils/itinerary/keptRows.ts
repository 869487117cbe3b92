import type { ItineraryRow } from '@/types/itinerary'

/** A row with a name that lasts from one recalculation to the next. */
export interface KeptRow {
  key: string
  row: ItineraryRow
}

const isSame = (before: ItineraryRow, now: ItineraryRow): boolean =>
  (Object.keys(now) as (keyof ItineraryRow)[]).every(
    (field) => field === 'id' || before[field] === now[field],
  )

/** The rows of a new calculation, those that say the same as before as the very same records. */
export function keepRows(before: readonly KeptRow[], rows: readonly ItineraryRow[]): KeptRow[] {
  const known = new Map(before.map((kept) => [kept.key, kept]))
  const counts = new Map<string, number>()
  return rows.map((row) => {
    const name = `${row.waypointId || row.fromWpId} ${row.rowType}`
    const count = counts.get(name) ?? 0
    counts.set(name, count + 1)
    const key = `${name} ${count}`
    const old = known.get(key)
    return old && isSame(old.row, row) ? old : { key, row }
  })
}
