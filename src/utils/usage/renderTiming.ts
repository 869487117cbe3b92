/*
 * A page's ledger of how long its work takes, always on and kept in memory until the user asks for
 * the report. It sits on the hottest paths: recording is a look at the clock and one entry.
 */

interface Phase {
  count: number
  totalMs: number
  maxMs: number
}

const MAX_NOTES = 200

const startedAt = new Date()
const phases = new Map<string, Phase>()
const counters = new Map<string, number>()
const notes: string[] = []

/** Starts timing a phase; the first call of the result ends it. */
export function beginPhase(name: string): () => void {
  const begun = performance.now()
  let ended = false
  return () => {
    if (ended) return
    ended = true
    const took = performance.now() - begun
    let phase = phases.get(name)
    if (!phase) phases.set(name, (phase = { count: 0, totalMs: 0, maxMs: 0 }))
    phase.count++
    phase.totalMs += took
    if (took > phase.maxMs) phase.maxMs = took
  }
}

export function countEvent(name: string, increment = 1): void {
  counters.set(name, (counters.get(name) ?? 0) + increment)
}

/** Keeps a single fact, as long as there is room. */
export function noteFact(text: string): void {
  if (notes.length < MAX_NOTES) notes.push(`${new Date().toISOString().slice(11, 19)}  ${text}`)
}

export function resetRenderTiming(): void {
  phases.clear()
  counters.clear()
  notes.length = 0
}

const line = (name: string, ...columns: (string | number)[]): string =>
  name.padEnd(40) + columns.map((text, index) => String(text).padStart([8, 12, 10, 10][index]!)).join('')

export function renderTimingReport(about: Record<string, unknown> = {}): string {
  const slowestFirst = [...phases].sort(([, a], [, b]) => b.totalMs - a.totalMs)
  const highestFirst = [...counters].sort(([, a], [, b]) => b - a)
  const lines = [
    'Velmora render timing report',
    `generated ${new Date().toISOString()}  (collecting since ${startedAt.toISOString()})`,
    ...Object.entries(about).map(
      ([key, value]) => `${key}: ${typeof value === 'object' ? JSON.stringify(value) : String(value)}`,
    ),
    '',
    'PHASES (sorted by total time)',
    line('phase', 'count', 'total ms', 'avg ms', 'max ms'),
    ...slowestFirst.map(([name, { count, totalMs, maxMs }]) =>
      line(name, count, Math.round(totalMs), (totalMs / count).toFixed(1), maxMs.toFixed(1)),
    ),
    '',
    'COUNTERS',
    ...highestFirst.map(([name, value]) => line(name, value)),
    ...(notes.length ? ['', 'NOTES', ...notes] : []),
  ]
  return `${lines.join('\n')}\n`
}
