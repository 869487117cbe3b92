type Fields = Record<string, unknown>

const valueOf = (record: Fields, name: string): unknown =>
  Object.hasOwn(record, name) ? record[name] : undefined

/** True when two pieces of plain data hold the same. A field without a value is none: no file keeps it. */
export function sameData(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false
  if (one instanceof Map && other instanceof Map) return sameData([...one], [...other])
  if (Array.isArray(one) || Array.isArray(other))
    return (
      Array.isArray(one) &&
      Array.isArray(other) &&
      one.length === other.length &&
      one.every((value, index) => sameData(value, other[index]))
    )
  const [fields, others] = [one as Fields, other as Fields]
  return (
    Object.keys(fields).every((name) => sameData(fields[name], valueOf(others, name))) &&
    Object.keys(others).every((name) => others[name] === undefined || Object.hasOwn(fields, name))
  )
}
