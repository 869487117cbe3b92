/*
 * Holds the gate for picture addresses and the SVG cleaner to what they let through, rewrite and
 * refuse. Most cases wrap a fragment in a root element, run it through `sanitizeSvg` and compare
 * the markup that comes back. The last group sets a time limit instead, with inputs made to be
 * costly for the patterns, the selectors and the parser.
 */
import { describe, expect, it } from 'vitest'
import { pictureSource } from './gate'
import { sanitizeSvg } from './sanitizeSvg'

/**
 * Passing `root` replaces the viewBox, so that the size has to come from width and height.
 */
const svg = (inner: string, root = 'viewBox="0 0 144 144"') =>
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" ${root}>${inner}</svg>`

describe('which pictures a document may name', () => {
  it.each([
    ['/icons/ab-1.svg', 'icon'],
    ['data:image/png;base64,AA==', 'raster'],
    ['data:image/svg+xml;base64,PHN2Zy8+', 'svg'],
    ['data:image/svg+xml;charset=utf-8,%3Csvg%2F%3E', 'svg'],
    ['/icons/../secret.svg', undefined],
    ['https://example.org/a.png', undefined],
    ['file:///etc/passwd', undefined],
    ['javascript:alert(1)', undefined],
    ['data:text/html,<script>', undefined],
    [{}, undefined],
  ])('%s: %s', (address, kind) => {
    // A refused address gives null, which `?.` turns into the undefined of the table.
    expect(pictureSource(address)?.kind).toBe(kind)
  })
})

describe('cleaning an SVG picture', () => {
  it.each([
    ['scripts', '<script>alert(1)</script><path d="M0 0"/>'],
    ['event attributes', '<path d="M0 0" onload="alert(1)"/>'],
    [
      'foreign markup',
      '<foreignObject><p xmlns="http://www.w3.org/1999/xhtml">x</p></foreignObject><path d="M0 0"/>',
    ],
  ])('takes out %s', (_, inner) => {
    // The root comes back as a plain `<g>`: its namespaces are dropped and its viewBox goes into
    // the size. Elements are written with a closing tag even when empty.
    expect(sanitizeSvg(svg(inner)).content).toBe('<g><path d="M0 0"></path></g>')
  })

  it.each([
    '<image xlink:href="https://example.org/a.png"/>',
    '<use href="https://example.org/a.svg#x"/>',
    '<path style="fill:url(https://example.org/a#b)"/>',
    '<path fill="url( \'//example.org/a#b\')"/>',
    '<style>@import url(https://example.org/a.css); path{fill:url(https://example.org/a)}</style><path/>',
    '<a xlink:href="https://example.org/"><path/></a>',
  ])('names no address outside: %s', (inner) => {
    expect(sanitizeSvg(svg(inner)).content).not.toContain('example.org')
  })

  // Rules are sorted by rank and the element's own style follows. In the second row `path` counts
  // 1, `.st0` 1000 and `#door` 1,000,000, hence red, lime, blue. In the last row `.a > path` fails
  // because the parent is `.b`, and `:hover` cannot be parsed, so its rule is dropped.
  it.each([
    ['.st0{fill:#E30613;} rect{fill:blue}', 'fill:#E30613;stroke:red'],
    ['#door{fill:blue} .st0{fill:lime} path{fill:red}', 'fill:red;fill:lime;fill:blue;stroke:red'],
    ['.b > path{fill:blue} g path{fill:lime}', 'fill:lime;fill:blue;stroke:red'],
    ['.a > path{fill:blue} path:hover{fill:blue} g path.st0{fill:lime}', 'fill:lime;stroke:red'],
  ])('writes %s into the elements, the strongest rule last', (css, style) => {
    const path = '<path id="door" class="st0" style="stroke:red"/>'
    const { content } = sanitizeSvg(svg(`<style>${css}</style><g class="a"><g class="b">${path}</g></g>`))
    expect(/<path[^>]* style="([^"]*)"/.exec(content)![1]).toBe(style)
  })

  // 25.4 mm and 1 in are both 96 pixels, and 30 pt is 30 × 96 / 72 = 40. A percentage counts as 0
  // and falls back to 100.
  it.each([
    ['width="20px" height="10"', 20, 10],
    ['width="25.4mm" height="1in"', 96, 96],
    ['width="100%" height="30pt"', 100, 40],
  ])('has the size in pixels that %s says', (root, width, height) => {
    expect(sanitizeSvg(svg('<rect/>', root))).toMatchObject({
      width,
      height,
      viewBox: `0 0 ${width} ${height}`,
    })
  })

  it('reads the namespaces that drawing programs declare as entities', () => {
    const text = `<?xml version="1.0"?><!DOCTYPE svg [<!ENTITY ns_svg "http://www.w3.org/2000/svg">]>
      <svg xmlns="&ns_svg;" width="20px" height="10px"><rect/></svg>`
    expect(sanitizeSvg(text)).toMatchObject({ width: 20, height: 10, viewBox: '0 0 20 10' })
  })

  it.each([
    ['parts that double each other', 30],
    ['a part that holds itself', 1],
  ])('refuses %s', (_, levels) => {
    // The remainder closes a ring: the last part names the first, and with one level `p0` names
    // itself. A part still being counted costs Infinity, which is over any limit. The id after the
    // last part belongs to nothing and adds 0.
    const parts = Array.from(
      { length: levels },
      (_, i) => `<g id="p${i}"><use href="#p${(i + 1) % levels}"/><use href="#p${i + 1}"/></g>`,
    )
    expect(() => sanitizeSvg(svg(`${parts.join('')}<use href="#p0"/>`))).toThrow('repeats')
  })

  it('keeps the references among its parts', () => {
    const { content } = sanitizeSvg(
      svg(`<pattern id="My dots"/><path fill="url('#My dots')"/><path fill="url( #My dots )"/>`),
    )
    const [, id] = /id="([^"]+)"/.exec(content)!
    // The prefix goes before the name and the blank before the bracket is kept, so the names are
    // trimmed before they are compared with the id.
    expect(content.match(/(?<=url\(#)[^)]+/g)!.map((name) => name.trim())).toEqual([id, id])
  })

  it.each([
    ['a style sheet without rules', `<style>${'a'.repeat(400_000)}</style>`],
    ['a style sheet of signs', `<style>${'@'.repeat(400_000)}</style>`],
    ['a reference that never ends', `<path fill="url(#a${' '.repeat(400_000)}"/>`],
    ['references in each other', `<path fill="${'url(#'.repeat(80_000)}"/>`],
    ['parts in each other', `${'<g id="a">'.repeat(40_000)}${'</g>'.repeat(40_000)}`],
    ['a rule for every element', `<style>${'.a{b:c}'.repeat(50_000)}</style>${'<g/>'.repeat(50_000)}`],
    [
      'selectors for parts in each other',
      `<style>${'g '.repeat(60)}path{b:c}</style>${'<g>'.repeat(200)}<path/>${'</g>'.repeat(200)}`,
    ],
    ['entities that fill the memory', `${`<text>${'&a;'.repeat(4000)}</text>`.repeat(20)}`],
  ])('is soon done with %s', (_, inner) => {
    const start = performance.now()
    try {
      sanitizeSvg(`<!DOCTYPE svg [<!ENTITY a "${'x'.repeat(100_000)}">]>${svg(inner)}`)
    } catch (error) {
      // Refusing is as good as finishing, but only with one of the cleaner's own messages; a
      // parser error would fail here.
      expect(String(error)).toMatch('The SVG picture')
    }
    expect(performance.now() - start).toBeLessThan(5000)
  })
})
