/** A text as part of a file name that every system takes. */
export const stringToPath = (text: string): string => text.replace(/[^A-Za-z0-9_-]/g, '_')

/** The name that a save dialog suggests: the open file's with another extension, or the roadbook's. */
export function suggestFileName(filepath: string, roadbookName: string, extension: string): string {
  const ending = extension.includes('.') ? extension : `.${extension}`
  if (!filepath) return (roadbookName ? stringToPath(roadbookName) : 'Untitled') + ending
  const file = filepath.split(/[/\\]/).at(-1) || filepath
  return file.replace(/\..*$/s, '') + ending
}
