/*
 * Checks which cleaned pictures may go into a PDF as vectors. Each fragment is put into an SVG,
 * cleaned, and then judged by its elements, attributes and styles. One value off the list is
 * enough for false.
 */
import { expect, test } from 'vitest'
import { printsAlike } from './printsAlike'
import { sanitizeSvg } from './sanitizeSvg'

const shape = (attributes: string) => `<path d="M10 10h80v80z" ${attributes}/>`

// The style sheet row passes because cleaning drops `class` and writes the fill into a `style`
// attribute. Links and letters survive cleaning but are not among the elements that `printsAlike`
// accepts.
test.each([
  ['a plain shape', shape('fill="#E30613" stroke="black" stroke-width="2"'), true],
  ['a drawing program’s style', shape('style="fill:#e30613;stroke-width:2px;stroke-dasharray:4,2"'), true],
  ['a style sheet', `<style>.a{fill:#123456}</style><g data-name="Layer 1">${shape('class="a"')}</g>`, true],
  ['a turned group', `<g transform="translate(5 5) rotate(-45,50,50)">${shape('')}</g>`, true],
  ['the colour of the text around it', shape('stroke="currentColor"'), false],
  ['colours by hue', shape('fill="hsl(200, 80%, 40%)"'), false],
  ['a colour with its opacity', shape('fill="#e3061380"'), false],
  ['shares of colours', shape('fill="rgb(10% 50% 90%)"'), false],
  ['what is important', shape('style="fill:#e30613 !important"'), false],
  [
    'a turn about a place of its own',
    shape('style="transform:rotate(45deg);transform-origin:50px 50px"'),
    false,
  ],
  ['dashes without a length', shape('stroke-dasharray="0 12"'), false],
  ['a link', `<a>${shape('')}</a>`, false],
  ['letters', '<text y="50">A</text>', false],
])('%s: drawn in vectors %s', (_, content, inVectors) => {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">${content}</svg>`
  // `printsAlike` finds only attributes in double quotes, which is how `sanitizeSvg` writes them.
  expect(printsAlike(sanitizeSvg(svg).content)).toBe(inVectors)
})
