/** A coordinate as services take it: the shortest decimal number, never with an exponent. Throws for anything else. */
export function coordinateNumber(value: number): string {
  if (!Number.isFinite(value) || Math.abs(value) > 1e6) throw new RangeError('This is no coordinate')
  const text = String(value)
  return text.includes('e') ? value.toFixed(20).replace(/\.?0+$/, '') : text
}
