/** What a stored field says as a number; 0 and what is none count as absent. */
export const numberOr = (value: unknown, otherwise: number): number => Number(value) || otherwise
