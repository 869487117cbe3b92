/*
 * Checks that `decodeFrame` gives back what `encodeFrame` was given, and that a view on a larger
 * buffer brings along nothing of its surroundings.
 */
import { expect, test } from 'vitest'
import { decodeFrame, encodeFrame } from './frame'

test.each([
  ['plain records', { a: [1, 'ü', null, true], b: { c: -0.5 } }],
  ['a missing argument', ['path', undefined, 'utf8']],
  ['nothing', undefined],
  ['a long text', ['\uFEFF' + 'x'.repeat(70_000) + '€"\n']],
  ['characters at which a long text is divided', `x${'🏁'.repeat(200_000)}`],
  ['several byte arrays and an empty one', [new Uint8Array([1, 2, 255]), { b: new Uint8Array() }]],
])('%s arrive as they were sent', (_, value) => {
  expect(decodeFrame(encodeFrame(value))).toStrictEqual(value)
})

test('a view sends exactly the bytes it covers, and arrives in a buffer of its own', () => {
  const pool = Buffer.from('secret|shown|secret')
  const bytes = decodeFrame(encodeFrame(pool.subarray(7, 12))) as Uint8Array
  // Reads the whole buffer beneath the view, where neighbouring bytes would show.
  expect(Buffer.from(bytes.buffer).toString()).toBe('shown')
})
