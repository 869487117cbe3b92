/** Lets time pass; without a number, only what else is waiting. */
export const sleep = (ms?: number): Promise<void> => new Promise((wake) => setTimeout(wake, ms))
