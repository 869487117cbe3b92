import { isNumber } from './isNumber'

/*
 * For what comes from outside as parsed JSON: whatever is not of the wanted kind reads as nothing, so that a
 * broken record costs itself and not the file.
 */

export type Fields = Record<string, unknown>

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const fieldsOf = (value: unknown): Fields => (isFields(value) ? value : {})

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

export const recordsOf = (value: unknown): Fields[] => listOf(value).filter(isFields)

export const numberOf = (value: unknown): number | null => (isNumber(value) ? value : null)

export const textOf = (value: unknown): string | null => (typeof value === 'string' ? value : null)
