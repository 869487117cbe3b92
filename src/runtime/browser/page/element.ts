/**
 * Builds a DOM element in one expression. A function becomes a listener, `true` an empty attribute
 * and a string its value; `false` and `undefined` add nothing.
 */
type Props = Record<string, string | boolean | ((event: never) => void) | undefined>

/** An element with attributes, listeners (`onclick`) and children. */
export function element<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  props: Props = {},
  ...children: (Node | string)[]
): HTMLElementTagNameMap[K] {
  const node = document.createElement(tag)
  for (const [name, value] of Object.entries(props)) {
    if (typeof value === 'function') node.addEventListener(name.slice(2), value as (event: Event) => void)
    else if (value === true) node.setAttribute(name, '')
    else if (typeof value === 'string') node.setAttribute(name, value)
  }
  // Strings become text nodes, so markup in them is shown, not parsed.
  node.append(...children)
  return node
}
