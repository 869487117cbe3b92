export interface Leading {
  value: unknown
  /** False where the text breaks off before the object's end. */
  isWhole: boolean
}

const endOfString = (text: string, start: number): number => {
  let i = start + 1
  while (i < text.length && text[i] !== '"') i += text[i] === '\\' ? 2 : 1
  return i
}

/**
 * The first JSON object of a text, whatever a broken or doubled write has left behind it. One that breaks
 * off ends with the last list item that is whole.
 */
export function parseBrokenJson(text: string): Leading | undefined {
  const start = text.indexOf('{')
  /** What closes the open records and lists, the innermost first. */
  let open = ''
  let whole = { end: 0, closing: '' }
  for (let i = start; i >= 0 && i < text.length; i++) {
    const character = text[i]!
    if (character === '"') i = endOfString(text, i)
    else if (character === '{') open = `}${open}`
    else if (character === '[') open = `]${open}`
    else if (character === '}' || character === ']') {
      if (character !== open[0]) break
      open = open.slice(1)
      if (open === '' || open[0] === ']') whole = { end: i + 1, closing: open }
      if (open === '') break
    }
  }
  try {
    return {
      value: JSON.parse(text.slice(start, whole.end) + whole.closing),
      isWhole: whole.closing === '',
    }
  } catch {
    return undefined
  }
}

/** The first complete JSON object of a text, or null. */
export function parseLeadingJsonObject(text: string): unknown {
  const leading = parseBrokenJson(text)
  return leading?.isWhole ? leading.value : null
}
