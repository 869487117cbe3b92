/** What a selector sees of an element. */
export interface Styled {
  name: string
  id?: string
  classes: string[]
  parent?: Styled
}

/** A selector without blanks, such as `path.deep`. */
interface Simple {
  name?: string
  id?: string
  classes: string[]
  /** The one before it is the parent itself, not any element around this one. */
  isChild: boolean
}

interface Rule {
  /** From the outermost element to the one that it styles. */
  selector: Simple[]
  rank: number
  declarations: string
}

/** How often selectors may be held against elements: a second's work. */
const MOST_TRIES = 50_000_000

/** The rules of a picture's style sheets. They are written into the elements, so that pictures on one page don't style each other. */
export class StyleSheet {
  private rules: Rule[] = []
  private tries = 0

  add(css: string): void {
    const plain = css
      .replace(/\/\*[\s\S]*?(\*\/|$)/g, '')
      .replace(/@[^{;@]*(;|\{(?:[^{}]*\{[^{}]*\})*[^{}]*\})/g, '')
    // Tried only where a selector can begin: from every letter, a text without braces would take hours.
    for (const [, selectors, body] of plain.matchAll(/(?<![^{}])([^{}]+)\{([^{}]*)\}/g)) {
      const declarations = safeDeclarations(body!)
      if (!declarations) continue
      for (const text of selectors!.split(',')) {
        const selector = parseSelector(text)
        if (selector?.length) this.rules.push({ selector, rank: rankOf(selector), declarations })
      }
    }
    this.rules.sort((one, other) => one.rank - other.rank)
  }

  /** What the rules and its own style attribute say about an element; the last word counts. */
  declarationsFor(element: Styled, own = ''): string {
    return this.rules
      .filter(({ selector }) => this.fits(selector, selector.length - 1, element))
      .map(({ declarations }) => declarations)
      .concat(safeDeclarations(own))
      .filter(Boolean)
      .join(';')
  }

  private fits(selector: readonly Simple[], at: number, element: Styled): boolean {
    if (++this.tries > MOST_TRIES) throw new Error('The SVG picture has too many styles')
    const { name, id, classes, isChild } = selector[at]!
    const isMeant =
      (name === undefined || name === element.name) &&
      (id === undefined || id === element.id) &&
      classes.every((one) => element.classes.includes(one))
    if (!isMeant || at === 0) return isMeant
    for (let around = element.parent; around; around = isChild ? undefined : around.parent)
      if (this.fits(selector, at - 1, around)) return true
    return false
  }
}

/** Undefined for what depends on more than names, ids and classes. */
function parseSelector(text: string): Simple[] | undefined {
  const selector: Simple[] = []
  let isChild = false
  for (const part of text.replaceAll('>', ' > ').trim().split(/\s+/)) {
    const simple = /^(\*|[\w-]+)?(#[\w-]+)?((?:\.[\w-]+)*)$/.exec(part)
    if (simple) {
      const [, name, id, classes] = simple
      selector.push({
        name: name === '*' ? undefined : name,
        id: id?.slice(1),
        classes: classes!.split('.').filter(Boolean),
        isChild,
      })
    } else if (part !== '>') return undefined
    isChild = part === '>'
  }
  return selector
}

/** An id counts for more than any classes, and a class for more than any names. */
const rankOf = (selector: readonly Simple[]) =>
  selector.reduce(
    (sum, { name, id, classes }) => sum + (id ? 1e6 : 0) + 1e3 * classes.length + (name ? 1 : 0),
    0,
  )

/** Drops every declaration that names an address outside the picture. */
export function safeDeclarations(declarations: string): string {
  return declarations
    .split(';')
    .map((declaration) => declaration.trim())
    .filter((declaration) => {
      const addresses = declaration.match(/url\s*\(\s*["']?[^)]*/gi) ?? []
      const own = addresses.every((address) => /^url\s*\(\s*["']?#/i.test(address))
      return (
        declaration && own && !/\\|expression|javascript:|image-set|@import|-moz-binding/i.test(declaration)
      )
    })
    .join(';')
}
