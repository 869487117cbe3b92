import { phrase } from '@/configs/i18n'

/** What reads XML: the page's `DOMParser`, or one of its kind. */
export interface XmlParser {
  parseFromString(text: string, type: 'application/xml'): Document
}

export const INVALID_FILE_MESSAGE = phrase('Not a valid RiverNotes file')

/** The vocabularies by the paths of their names, whatever the host before them. */
const NAMESPACES = { gpx: '/GPX/1/1', extension: '/xmlschemas/GpxExtensions/v1.0.0' }
type Vocabulary = keyof typeof NAMESPACES

/** The root of a document; anything but a whole one with this root is no file of RiverNotes. */
export function parseDocument(xml: string, rootName: string, parser: XmlParser): Element {
  let root: Element | null = null
  try {
    const document = parser.parseFromString(xml.replace(/^\uFEFF/, ''), 'application/xml')
    // Browsers report errors within the document.
    if (!document.getElementsByTagName('parsererror').length) root = document.documentElement
  } catch {
    // Others throw.
  }
  if (root?.localName !== rootName) throw new Error(INVALID_FILE_MESSAGE)
  return root
}

export function childrenOf(element: Element): Element[] {
  const children: Element[] = []
  for (let node = element.firstChild; node; node = node.nextSibling)
    if (node.nodeType === 1) children.push(node as Element)
  return children
}

/** The elements of this name among the given ones and all within them, in document order. */
export function allNamed(elements: readonly Element[], name: string): Element[] {
  return elements.flatMap((element) =>
    element.localName === name ? [element] : allNamed(childrenOf(element), name),
  )
}

export function isNamed(element: Element, vocabulary: Vocabulary, name: string): boolean {
  return element.localName === name && !!element.namespaceURI?.endsWith(NAMESPACES[vocabulary])
}

export function childNamed(
  element: Element | undefined,
  vocabulary: Vocabulary,
  name: string,
): Element | undefined {
  return element && childrenOf(element).find((child) => isNamed(child, vocabulary, name))
}

export const attributeOf = (element: Element, name: string): string => element.getAttribute(name) ?? ''

export const textOf = (element: Element | undefined): string => element?.textContent ?? ''

/** A decimal number, or null for anything else. */
export function numberOf(text: string): number | null {
  const number = text.trim() ? Number(text) : NaN
  return Number.isFinite(number) ? number : null
}
