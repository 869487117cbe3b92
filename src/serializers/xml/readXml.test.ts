/*
 * Checks that `readXml` copes with odd, broken and hostile markup, by the names it opens and
 * whether it finds the end.
 */
import { expect, it } from 'vitest'
import { readXml } from './readXml'

const namesIn = (source: string) => {
  const names: string[] = []
  const isWhole = readXml(source, { open: (name) => names.push(name) })
  return { names, isWhole }
}

it('passes over a declaration with declarations of its own', () => {
  const source = '<!DOCTYPE gpx [ <!ENTITY rally "<trk>"> ] ><gpx><wpt/></gpx>'
  expect(namesIn(source)).toEqual({ names: ['gpx', 'wpt'], isWhole: true })
})

// 250 levels exceed the 200 that paths record, so the innermost elements are closed by the stack's
// last name alone.
it('closes no element but an open one, whatever its name and its depth', () => {
  const deep = '<a>'.repeat(250)
  expect(namesIn(`<gpx><trk,trkseg></trk></gpx>`)).toEqual({ names: ['gpx', 'trk'], isWhole: true })
  expect(namesIn(`${deep}</…>${'</a>'.repeat(250)}`).isWhole).toBe(true)
})

// The first "<!" has no end, so reading stops there.
it.each([
  ['brackets', `<gpx><!${'['.repeat(200_000)}`],
  ['declarations', `<gpx>${'<![>'.repeat(100_000)}`],
])(
  'reads a file full of open %s in a moment',
  (_, source) => expect(namesIn(source)).toEqual({ names: ['gpx'], isWhole: false }),
  5000,
)
