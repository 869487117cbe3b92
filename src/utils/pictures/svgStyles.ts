/** One simple selector with what it sets. */
export interface StyleRule {
  name?: string
  id?: string
  classes: string[]
  declarations: string
}

interface Styled {
  name: string
  id?: string
  classes: string[]
}

/**
 * The rules of a picture's style sheet. They are written into the elements, so that pictures on one
 * page don't style each other. Selectors that reach over several elements are left out.
 */
export function parseStyles(css: string): StyleRule[] {
  const plain = css
    .replace(/\/\*[\s\S]*?(\*\/|$)/g, '')
    .replace(/@[^{;@]*(;|\{(?:[^{}]*\{[^{}]*\})*[^{}]*\})/g, '')
  // Tried only where a selector can begin: from every letter, a text without braces would take hours.
  return Array.from(plain.matchAll(/(?<![^{}])([^{}]+)\{([^{}]*)\}/g)).flatMap(([, selectors, body]) => {
    const declarations = safeDeclarations(body!)
    return selectors!.split(',').flatMap((selector) => {
      const match = /^(\*|[\w-]+)?(#[\w-]+)?((?:\.[\w-]+)*)$/.exec(selector.trim())
      if (!match || !declarations) return []
      const [, name, id, classes] = match
      return [
        {
          name: name === '*' ? undefined : name,
          id: id?.slice(1),
          classes: classes!.split('.').filter(Boolean),
          declarations,
        },
      ]
    })
  })
}

/** What the style sheet and its own style attribute say about an element; the last word counts. */
export function declarationsFor(element: Styled, rules: StyleRule[], own = ''): string {
  return rules
    .filter(
      ({ name, id, classes }) =>
        (name === undefined || name === element.name) &&
        (id === undefined || id === element.id) &&
        classes.every((one) => element.classes.includes(one)),
    )
    .map(({ declarations }) => declarations)
    .concat(safeDeclarations(own))
    .filter(Boolean)
    .join(';')
}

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
