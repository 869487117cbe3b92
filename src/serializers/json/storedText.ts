/** The only derived members that a file keeps. */
const PERSISTED_T_FIELDS: ReadonlySet<string> = new Set(['t_uuid', 't_reviewStatus', 't_auto'])

export function isStored(member: string): boolean {
  return !member.startsWith('t_') || PERSISTED_T_FIELDS.has(member)
}

/** Older imports kept these three as texts. */
export function isCoordinate(member: string): boolean {
  return member === 'lat' || member === 'lon' || member === 'ele'
}

const plainText = /^[ !#-[\]-~]*$/

function quoted(text: string): string {
  return plainText.test(text) ? `"${text}"` : JSON.stringify(text)
}

const lineStarts: string[] = []

/** The line break that puts what follows at this depth. */
export function lineAt(depth: number): string {
  return (lineStarts[depth] ??= `\n${'  '.repeat(depth)}`)
}

const openings: Map<string, string>[] = []

/** What stands before a member's value, from the brace or the comma on; empty for one that is not stored. */
export function memberOpening(member: string, depth: number, isFirst: boolean): string {
  const known = (openings[2 * depth + (isFirst ? 1 : 0)] ??= new Map<string, string>())
  let opening = known.get(member)
  if (opening === undefined) {
    const start = isFirst ? '{' : ','
    opening = isStored(member) ? `${start}${lineAt(depth)}${JSON.stringify(member)}: ` : ''
    known.set(member, opening)
  }
  return opening
}

function listText(list: readonly unknown[], depth: number): string {
  if (!list.length) return '[]'
  const line = lineAt(depth + 1)
  let text = '['
  for (let i = 0; i < list.length; i++) text += (i ? ',' : '') + line + storedText(list[i], depth + 1)
  return text + lineAt(depth) + ']'
}

function recordText(record: object, depth: number): string {
  let text = ''
  for (const member in record) {
    const value = (record as Record<string, unknown>)[member]
    if (value === undefined) continue
    const opening = memberOpening(member, depth + 1, !text)
    if (opening) text += opening + memberText(member, value, depth + 1)
  }
  return text ? text + lineAt(depth) + '}' : '{}'
}

export function memberText(member: string, value: unknown, depth: number): string {
  return storedText(typeof value === 'string' && isCoordinate(member) ? parseFloat(value) : value, depth)
}

/**
 * The JSON text of a part of the document, indented for its depth in the file: derived members left
 * out, maps as records, everything else as `JSON.stringify` has it. That one takes twice as long with
 * a function that leaves members out.
 */
export function storedText(value: unknown, depth = 0): string {
  switch (typeof value) {
    case 'string':
      return quoted(value)
    case 'number':
      return Number.isFinite(value) ? String(value) : 'null'
    case 'boolean':
      return value ? 'true' : 'false'
    case 'object':
      if (value === null) return 'null'
      if (Array.isArray(value)) return listText(value, depth)
      if (value instanceof Map) return recordText({ dataType: 'Map', value: [...value] }, depth)
      return recordText(value, depth)
    default:
      return 'null'
  }
}
