/** A text as part of a file name that every system takes. */
export const stringToPath = (text: string): string => text.replace(/[^A-Za-z0-9_-]/g, '_')

/** Systems take 255, and what follows needs room too. */
const MOST_LETTERS = 200

/** A name in its own letters, without those that mean something in a path to one system or another. */
export const safeFileName = (name: string): string =>
  name.slice(0, MOST_LETTERS).replace(/[\\/:*?"<>|\u0000-\u001f]/g, '_')

/** The name that a save dialog suggests: the open file's with another ending, or the roadbook's. */
export function suggestFileName(filepath: string, roadbookName: string, ending: string): string {
  const file = filepath.split(/[/\\]/).at(-1)!
  const name = file.replace(/\..*$/s, '') || stringToPath(roadbookName).slice(0, MOST_LETTERS) || 'Untitled'
  return `${name}.${ending}`
}
