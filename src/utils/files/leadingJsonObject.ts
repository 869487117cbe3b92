/**
 * The first complete JSON object of a text, or null: a file that a broken or doubled write left with
 * one whole object and leftover bytes behind it reads as that object.
 */
export function parseLeadingJsonObject(text: string): unknown {
  const start = text.indexOf('{')
  let depth = 0
  let inString = false
  for (let i = start; i >= 0 && i < text.length; i++) {
    const character = text[i]
    if (inString) {
      if (character === '\\') i++
      else if (character === '"') inString = false
    } else if (character === '"') inString = true
    else if (character === '{') depth++
    else if (character === '}' && --depth === 0) {
      try {
        return JSON.parse(text.slice(start, i + 1))
      } catch {
        return null
      }
    }
  }
  return null
}
