/** True for a finite number. */
export const isNumber = (value: unknown): value is number => Number.isFinite(value)
