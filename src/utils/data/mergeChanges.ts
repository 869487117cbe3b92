type Fields = Record<string, unknown>

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Lists whose items are known by an `eId`, as the elements of a drawing are. */
const isListOfElements = (value: unknown): value is Fields[] =>
  Array.isArray(value) && value.every((item) => isRecord(item) && item.eId !== undefined)

function mergeFields(record: Fields, known: Fields, now: Fields): Fields {
  const fields = Object.keys({ ...record, ...now }).map((name) => [
    name,
    mergeChanges(record[name], known[name], now[name]),
  ])
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined)) as Fields
}

function mergeElements(list: Fields[], known: Fields[], now: Fields[]): Fields[] {
  const find = (elements: Fields[], { eId }: Fields) => elements.find((element) => element.eId === eId)
  const isSameList = now.length === known.length && now.every(({ eId }, i) => eId === known[i]!.eId)
  if (isSameList)
    return list.map((element) => {
      const before = find(known, element)
      return before ? mergeChanges(element, before, find(now, element)!) : element
    })
  const merged = now.flatMap((element) => {
    const [before, other] = [find(known, element), find(list, element)]
    if (!before) return [element]
    return other ? [mergeChanges(other, before, element)] : []
  })
  for (const [i, element] of list.entries()) if (!find(known, element)) merged.splice(i, 0, element)
  return merged
}

/** A value with all that differs between two states of it, `known` and `now`. Whatever has not changed is shared. */
export function mergeChanges<T>(value: T, known: T, now: T): T {
  if (now === known) return value
  if (value === known) return now
  if (isListOfElements(value) && isListOfElements(known) && isListOfElements(now))
    return mergeElements(value, known, now) as T
  if (isRecord(known) && isRecord(now)) {
    if (isRecord(value)) return mergeFields(value, known, now) as T
    const added = mergeFields({}, known, now)
    return Object.keys(added).length ? (added as T) : value
  }
  // The items of other lists cannot be told apart.
  return Array.isArray(now) ? value : now
}
