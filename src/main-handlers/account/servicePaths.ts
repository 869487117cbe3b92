/** A name of the service as part of a path; no letter of it can lead elsewhere. */
export const nameToPath = (text: unknown): string =>
  typeof text === 'string' ? text.replace(/[^A-Za-z0-9 -]/g, '_') : ''

/** An id as the service writes it, or an empty text for what is none. */
export const idToPath = (id: unknown): string => {
  const text = typeof id === 'number' || typeof id === 'string' ? String(id) : ''
  return /^[A-Za-z0-9-]+$/.test(text) ? text : ''
}
