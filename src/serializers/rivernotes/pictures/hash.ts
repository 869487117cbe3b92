import { attributeOf, textOf } from '../xml'

/** Standard 32-bit FNV-1a over the text's bytes, as eight digits. */
export function fnv1aHex(text: string): string {
  let hash = 2166136261
  for (const byte of new TextEncoder().encode(text)) hash = Math.imul(hash ^ byte, 16777619)
  return (hash >>> 0).toString(16).padStart(8, '0')
}

/** A picture of points, in base64; any other one is SVG text. */
export const isPng = (element: Element): boolean =>
  attributeOf(element, 'type') === 'png' || textOf(element).trimStart().startsWith('data:image')

/** What a picture holds, however the file has broken its lines. */
function normalizeFpicturePayload(element: Element): string {
  const text = textOf(element)
  if (!isPng(element)) return text.replace(/\s+/g, ' ').trim()
  const marker = 'base64,'
  const at = text.indexOf(marker)
  return (at < 0 ? text : text.slice(at + marker.length)).replace(/\s+/g, '')
}

const hashes = new WeakMap<Element, string>()

/** The name of a picture: files give them none. Empty for a picture that holds nothing. */
export function hashFpictureElement(element: Element): string {
  let hash = hashes.get(element)
  if (hash === undefined) {
    const payload = normalizeFpicturePayload(element)
    hashes.set(element, (hash = payload && fnv1aHex(payload)))
  }
  return hash
}
