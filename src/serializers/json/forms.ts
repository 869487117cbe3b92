import { isFields, type Fields } from '@/utils/data/unknownFields'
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

/** Older imports kept numbers as texts. */
export const number: Form = (value) => {
  const read = typeof value === 'string' ? parseFloat(value) : value
  return Number.isFinite(read) ? read : undefined
}

export const text: Form = (value) => (typeof value === 'number' ? String(value) : stringOnly(value))

const stringOnly = (value: unknown) => (typeof value === 'string' ? value : undefined)

/** Many times what the largest field of a roadbook shows. To lay out more holds a page for minutes. */
export const LONGEST_WORDS = 20_000

/** A text that its author reads on the page. */
export const words: Form = (value, reading) => {
  const read = text(value, reading)
  if (typeof read !== 'string' || read.length <= LONGEST_WORDS) return read
  reading.skipped++
  return read.slice(0, LONGEST_WORDS)
}

/** A text that the program looks up in its tables, where names such as "constructor" would find something. */
export const keyword: Form = (value, reading) => {
  const word = text(value, reading)
  return typeof word === 'string' && word in Object.prototype ? undefined : word
}

export const flag: Form = (value) => !!value

/** A flag, or what older versions kept as a text or as a number. */
export const scalar: Form = (value) => (typeof value === 'object' ? undefined : value)

/** What is worked out from the rest, or could do harm: a member that only the program may set. */
const forbidden: Form = () => undefined

function formOfUnknown(name: string, form: Form): Form {
  if (!isStored(name) || name === '__proto__') return forbidden
  return isCoordinate(name) ? number : form
}

/** A member that holds nothing is an absent one, unless its form says otherwise. */
function mendMembers(record: Fields, forms: ReadonlyMap<string, Form>, others: Form, reading: Reading): void {
  for (const name in record) {
    const before = record[name]
    const form = forms.get(name) ?? formOfUnknown(name, others)
    const after = form(before, reading)
    if (after === before) continue
    // Not deleted: a record that loses members is slow from then on.
    record[name] = after
    if (after === undefined && before !== null && form !== forbidden) reading.skipped++
  }
}

function mendItems(items: unknown[], form: Form, reading: Reading): unknown[] {
  let kept = 0
  for (const item of items) {
    const mended = form(item, reading)
    if (mended === undefined) reading.skipped++
    else items[kept++] = mended
  }
  if (kept < items.length) items.length = kept
  return items
}

const NO_FORMS: ReadonlyMap<string, Form> = new Map()

/** Deeper values would exhaust the stack of whoever walks through them. */
const MAX_DEPTH = 64

const isMapKey = (key: unknown) => key !== undefined && typeof key !== 'object'

function readMap(entries: unknown, form: Form, reading: Reading): Map<unknown, unknown> {
  const map = new Map<unknown, unknown>()
  if (!Array.isArray(entries)) return map
  for (const entry of entries as unknown[]) {
    if (Array.isArray(entry) && isMapKey(entry[0])) map.set(entry[0], form(entry[1], reading))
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
    mendMembers(record, NO_FORMS, inner, reading)
    return record
  }
}

/** Whatever this version knows nothing of, kept for the one that wrote it. */
export const plain = plainAt(0)

export function list(form: Form): Form {
  return (value, reading) => (Array.isArray(value) ? mendItems(value, form, reading) : undefined)
}

/** A value for which null stands for a field that was left empty. */
export function orNull(form: Form): Form {
  return (value, reading) => (value === null ? null : form(value, reading))
}

/** A record with these members, and maybe others; without one of the required ones it is of no use. */
export function record(members: Record<string, Form>, ...required: string[]): Form {
  const forms = new Map(Object.entries(members))
  return (value, reading) => {
    if (!isFields(value)) return undefined
    mendMembers(value, forms, plain, reading)
    // A closure here would cost as much as the rest.
    for (const name of required) if (value[name] == null) return undefined
    return value
  }
}

/** A record whose members are all alike. */
export function dictionary(form: Form): Form {
  return (value, reading) => {
    if (!isFields(value)) return undefined
    mendMembers(value, NO_FORMS, form, reading)
    return value
  }
}

const EMPTY_MAP: ReadonlyMap<unknown, unknown> = new Map()

/** A map with texts as keys; one that cannot be read is an empty one. */
export function textMap(form: Form): Form {
  return (value, reading) => {
    if (!isFields(value)) return undefined
    if (Array.isArray(value.value) && !value.value.length) return EMPTY_MAP
    const map = value instanceof Map ? value : readMap(value.value, form, reading)
    for (const key of map.keys()) if (typeof key !== 'string') map.delete(key)
    // Nearly every point of a track has an empty one.
    return map.size ? map : EMPTY_MAP
  }
}
