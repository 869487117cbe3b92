/*
 * Pins down how the message of a failed opening is sorted into a kind, and which folder, path or
 * detail goes with it. The table feeds in Errors with and without a known path; the last test
 * feeds in other values.
 */
import { expect, it } from 'vitest'
import { classifyOpenFailure, type OpenFailure } from './openFailure'

const refusal = (path: string) =>
  `[main-handlers] Path "${path}" is outside the allowed directories (it is a system location Velmora does not read or write).`
const remote = "Error invoking remote method 'platform:fs:readFile': Error: "

// A path that the caller passes wins over the one quoted in the message. For '/a.vl2' the last
// slash is at 0, so the path stays whole, and 300 characters of detail are cut to 200.
it.each<[message: string, path: string | undefined, failure: OpenFailure]>([
  [remote + refusal('/etc/a.vl2'), undefined, { kind: 'not-allowed', folder: '/etc' }],
  [refusal('C:\\Windows\\a.vl2'), undefined, { kind: 'not-allowed', folder: 'C:\\Windows' }],
  [refusal('/a.vl2'), undefined, { kind: 'not-allowed', folder: '/a.vl2' }],
  [
    "ENOENT: no such file or directory, open '/tmp/x.vl2'",
    undefined,
    { kind: 'not-found', path: '/tmp/x.vl2' },
  ],
  ["ENOENT: no such file, open '/tmp/x.vl2'", '/own.vl2', { kind: 'not-found', path: '/own.vl2' }],
  ['EPERM: operation not permitted', '/own.vl2', { kind: 'no-permission', path: '/own.vl2' }],
  [
    remote + 'Unexpected end of JSON input',
    undefined,
    { kind: 'unreadable', detail: 'Unexpected end of JSON input' },
  ],
  ['x'.repeat(300), '/own.vl2', { kind: 'unreadable', detail: 'x'.repeat(200) }],
])('sorts %.60s', (message, path, failure) => {
  expect(classifyOpenFailure(new Error(message), path)).toEqual(failure)
})

it('takes anything that was thrown', () => {
  // Nothing thrown reads as an empty message, not as the word "undefined".
  expect(classifyOpenFailure(undefined)).toEqual({ kind: 'unreadable', detail: '' })
  expect(classifyOpenFailure('EACCES', '/x')).toEqual({ kind: 'no-permission', path: '/x' })
})
