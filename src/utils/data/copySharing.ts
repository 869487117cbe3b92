type Fields = Record<string, unknown>

/** The older item that a list's item was: the one with its `eId`, else the one in its place. */
function counterpart(item: unknown, index: number, older: readonly unknown[]): unknown {
  const eId = (item as Fields | null)?.eId
  const here = older[index]
  if (eId === undefined || (here as Fields | null | undefined)?.eId === eId) return here
  return older.find((other) => (other as Fields | null)?.eId === eId)
}

function copyList(list: readonly unknown[], older: unknown): unknown {
  const before = Array.isArray(older) ? (older as unknown[]) : []
  const copy = list.map((item, index) => copySharing(item, counterpart(item, index, before)))
  const same =
    older === before && copy.length === before.length && copy.every((item, i) => item === before[i])
  return same ? older : copy
}

function copyRecord(record: Fields, older: unknown): unknown {
  const before = (typeof older === 'object' && older !== null && !Array.isArray(older) ? older : {}) as Fields
  const keys = Object.keys(record).filter((key) => key !== '__proto__')
  const copy: Fields = {}
  for (const key of keys) copy[key] = copySharing(record[key], before[key])
  const same =
    older === before &&
    keys.length === Object.keys(before).length &&
    keys.every((key) => Object.hasOwn(before, key) && copy[key] === before[key])
  return same ? older : copy
}

/**
 * A plain copy of stored data that nobody else holds, except that it shares with an older state
 * whatever is the same in both. So a step of history keeps what an edit changed and no more, and an
 * element that is another record than before is one that has changed.
 */
export function copySharing<T>(value: T, older?: unknown): T {
  if (typeof value !== 'object' || value === null || value === older) return value
  if (Array.isArray(value)) return copyList(value, older) as T
  if (!(value instanceof Map)) return copyRecord(value as Fields, older) as T
  const before: unknown = older instanceof Map ? [...older] : undefined
  const entries = copyList([...value], before) as [unknown, unknown][]
  return (entries === before ? older : new Map(entries)) as T
}
