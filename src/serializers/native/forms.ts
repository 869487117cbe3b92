import { isCoordinate, isStored } from './storedText'

/** One reading of a file. */
export interface Reading {
  /** Counts what the file holds and the document cannot take. */
  skipped: number
}

/**
 * How a value of the document may look. Gives it as the document holds it, or undefined for one that it
 * cannot take. Records and lists are mended in place: their members keep the file's order, and nearly
 * all of them are right.
 */
export type Form = (value: unknown, reading: Reading) => unknown

export type Fields = Record<string, unknown>

export function isRecord(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** Older imports kept numbers as texts. */
export const number: Form = (value) => {
  const read = typeof value === 'string' ? parseFloat(value) : value
  return Number.isFinite(read) ? read : undefined
}

export const text: Form = (value) => (typeof value === 'number' ? String(value) : stringOnly(value))

const stringOnly = (value: unknown) => (typeof value === 'string' ? value : undefined)

/** A flag, or what older versions kept as a text or as a number. */
export const scalar: Form = (value) => (typeof value === 'object' ? undefined : value)

/** A member that holds nothing is as good as an absent one, and is written again as it was. */
function mendMember(record: Fields, name: string, form: Form, reading: Reading): void {
  const before = record[name]
  if (before === null) return
  const after = form(before, reading)
  if (after === before) return
  if (after === undefined) reading.skipped++
  record[name] = after
}

/** Also keeps out what a file could do harm with: a prototype, and values that are worked out. */
function mendUnknownMember(record: Fields, name: string, form: Form, reading: Reading): void {
  if (name === '__proto__') {
    delete record[name]
    reading.skipped++
  } else if (isStored(name)) mendMember(record, name, isCoordinate(name) ? number : form, reading)
  // Not deleted: a record that loses members is slow from then on.
  else record[name] = undefined
}

function mendItems(items: unknown[], form: Form, reading: Reading): unknown[] {
  let kept = 0
  for (const item of items) {
    const mended = form(item, reading)
    if (mended === undefined) reading.skipped++
    else items[kept++] = mended
  }
  items.length = kept
  return items
}

/** Deeper values would exhaust the stack of whoever walks through them. */
const MAX_DEPTH = 64

function readMap(entries: unknown, form: Form, reading: Reading): Map<unknown, unknown> {
  const map = new Map<unknown, unknown>()
  if (!Array.isArray(entries)) return map
  for (const entry of entries as unknown[]) {
    if (Array.isArray(entry)) map.set(entry[0], form(entry[1], reading))
    else reading.skipped++
  }
  return map
}

function plainAt(depth: number): Form {
  return (value, reading) => {
    if (typeof value !== 'object' || value === null) return value
    if (depth === MAX_DEPTH) return undefined
    const inner = plainAt(depth + 1)
    if (Array.isArray(value)) return mendItems(value, inner, reading)
    const record = value as Fields
    if (record.dataType === 'Map') return readMap(record.value, inner, reading)
    for (const name in record) mendUnknownMember(record, name, inner, reading)
    return record
  }
}

/** Whatever this version knows nothing of, kept for the one that wrote it. */
export const plain = plainAt(0)

export function list(form: Form): Form {
  return (value, reading) => (Array.isArray(value) ? mendItems(value, form, reading) : undefined)
}

/** A list in which some places hold nothing. */
export function sparseList(form: Form): Form {
  return list((item, reading) => (item === null ? null : form(item, reading)))
}

/** A record with these members, and maybe others; without one of the required ones it is of no use. */
export function record(members: Record<string, Form>, ...required: string[]): Form {
  const forms = new Map(Object.entries(members))
  return (value, reading) => {
    if (!isRecord(value)) return undefined
    for (const name in value) {
      const form = forms.get(name)
      if (form) mendMember(value, name, form, reading)
      else mendUnknownMember(value, name, plain, reading)
    }
    return required.every((name) => value[name] != null) ? value : undefined
  }
}

/** Adds what the document cannot be without and the file lacks. */
export function complete(fields: Fields, defaults: Fields): void {
  for (const name in defaults) fields[name] ??= defaults[name]
}

/** A record whose members are all alike. */
export function dictionary(form: Form): Form {
  return (value, reading) => {
    if (!isRecord(value)) return undefined
    for (const name in value) mendUnknownMember(value, name, form, reading)
    return value
  }
}

/** A map with texts as keys; one that cannot be read is an empty one. */
export function textMap(form: Form): Form {
  return (value, reading) => {
    if (!isRecord(value)) return undefined
    const map = value instanceof Map ? value : readMap(value.value, form, reading)
    for (const key of map.keys()) if (typeof key !== 'string') map.delete(key)
    return map
  }
}
