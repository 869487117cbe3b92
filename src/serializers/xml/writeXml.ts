/** Characters that no XML document may hold, in whatever form; pasted texts carry them. */
const FORBIDDEN =
  /[\u0000-\u0008\u000B\u000C\u000E-\u001F\uFFFE\uFFFF]|[\uD800-\uDBFF](?![\uDC00-\uDFFF])|(?<![\uD800-\uDBFF])[\uDC00-\uDFFF]/g

/** The text as far as a document, or an address, can hold it. */
export const writable = (text: string): string => text.replace(FORBIDDEN, '')

export function escapeXmlText(text: string): string {
  return writable(text).replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;')
}

/** Text that is kept as it is, whatever markup it holds. */
export const cdataSection = (text: string): string =>
  `<![CDATA[${writable(text).replaceAll(']]>', ']]]]><![CDATA[>')}]]>`

export function escapeAttribute(text: string): string {
  return escapeXmlText(text)
    .replace(/"/g, '&quot;')
    .replace(/[\t\n\r]/g, (space) => `&#${space.charCodeAt(0)};`)
}

export type XmlAttributes = Record<string, string | number>

/**
 * An element to be written. Long documents are built as texts at once: a tree of them would hold
 * the pictures of every waypoint twice.
 */
export interface XmlElement {
  name: string
  attributes?: XmlAttributes
  text?: string
  cdata?: string
  children?: XmlElement[]
}

/** Icons and roadbooks of strangers name elements of their own. */
const isName = (name: string) => /^([A-Za-z_][\w.-]*:)?[A-Za-z_][\w.-]*$/.test(name)

/** Two blanks a level; an element with text alone stays on one line. */
export function writeXml(element: XmlElement, indent = ''): string {
  const { name, attributes = {}, text, cdata } = element
  const children = element.children?.filter((child) => isName(child.name)) ?? []
  const opening = `${indent}<${name}${Object.entries(attributes)
    .filter(([key]) => isName(key))
    .map(([key, value]) => ` ${key}="${escapeAttribute(String(value))}"`)
    .join('')}`
  if (cdata !== undefined) return `${opening}>${cdataSection(cdata)}</${name}>`
  if (children.length) {
    const inner = children.map((child) => writeXml(child, `${indent}  `)).join('\n')
    return `${opening}>\n${inner}\n${indent}</${name}>`
  }
  return text ? `${opening}>${escapeXmlText(text)}</${name}>` : `${opening}/>`
}
