/*
 * Checks how files are opened, named and salvaged: system errors become failures or plain words,
 * names are made fit for a disk, bytes become text, and damaged JSON gives back what is still
 * whole. Rows of a table hold an input and what must come of it, so a new case is usually a new
 * row. The tests keep no state between them and touch no disk.
 */
import { expect, it } from 'vitest'
import { backupName } from './backupName'
import { parseBrokenJson, parseLeadingJsonObject } from './brokenJson'
import { decodeText } from './decodeText'
import { safeFileName, suggestFileName } from './fileNames'
import { classifyOpenFailure, writeFailureText } from './openFailure'

// No path is passed, so it has to come out of the message. The EPERM row ends with an empty path,
// since only the forms Path "…" and ENOENT '…' are searched for one. "/etc/passwd" is cut at its
// last slash to give the folder "/etc".
it.each([
  [
    `Error invoking remote method 'platform:fs:readFile': Error: [main-handlers] Path "/etc/passwd" is outside the allowed directories (it is a system location).`,
    { kind: 'not-allowed', folder: '/etc' },
  ],
  [`ENOENT: no such file or directory, open '/a/b.vl2'`, { kind: 'not-found', path: '/a/b.vl2' }],
  [`Error: EPERM: operation not permitted, open 'C:\\b.vl2'`, { kind: 'no-permission', path: '' }],
  [
    `Error invoking remote method 'platform:zip:extractKml': Error: Unsupported KMZ file. No KML found.`,
    { kind: 'unreadable', detail: 'Unsupported KMZ file. No KML found.' },
  ],
])('tells what %s means', (message, failure) =>
  expect(classifyOpenFailure(new Error(message))).toEqual(failure),
)

// The translator hands its text back, so the phrases themselves are compared. The first message
// holds no system code; its wording alone makes it count as EACCES.
it.each([
  [
    'Path "/etc/a.gpx" is outside the allowed directories (it is a system location).',
    'You may not write there.',
  ],
  [`EEXIST: file already exists, mkdir '/a/b'`, 'This name is taken.'],
])('tells in words why something was not written: %s', (message, words) =>
  expect(writeFailureText(new Error(message), (text) => text)).toBe(words),
)

it('names a backup so that every system takes it', () => {
  // Only toString is there, which keeps the expected name free of this machine's time zone.
  const saved = {
    toString: () => 'Tue Mar 04 2025 14:30:05 GMT+0100 (Central European Standard Time)',
  } as Date
  expect(backupName('Stage 3', '.vl2', saved)).toBe(
    'Backup_of_Stage_3_as_saved_on_Tue_Mar_04_2025_143005_GMT+0100_(Central_European_Standard_Time).vl2',
  )
  // In UTF-8 each "é" takes two bytes, so 200 of them make 400 and the name has to be shortened by
  // bytes, not by letters.
  const long = backupName('é'.repeat(200), '.vl2', saved)
  expect(new TextEncoder().encode(long).length).toBeLessThanOrEqual(255)
  // A cut through the middle of an "é" would show up as this replacement character.
  expect(long).not.toContain('\ufffd')
  // Cut off, the time would let the next backup replace this one.
  expect(long).toMatch(/é_as_saved_on_Tue_Mar_04_2025_143005_.*\.vl2$/)
})

/**
 * Strings go in as UTF-8, arrays as the raw bytes they list.
 */
const bytes = (...pieces: (string | number[])[]) =>
  Uint8Array.from(pieces.flatMap((piece) => (typeof piece === 'string' ? [...Buffer.from(piece)] : piece)))

// Each file ends in "é", and the replace takes off the declaration or tag before it. The byte 0xe9
// alone is "é" in ISO-8859-1 but invalid as UTF-8.
it.each([
  ['UTF-8 with a mark', bytes([0xef, 0xbb, 0xbf], 'é')],
  ['UTF-16', bytes([0xff, 0xfe, 0xe9, 0x00])],
  ['a declared encoding', bytes('<?xml version="1.0" encoding="ISO-8859-1"?>', [0xe9])],
  ['UTF-8 that is declared as UTF-16', bytes('<?xml version="1.0" encoding="UTF-16"?>é')],
  ['UTF-16 without a mark', bytes([0x3c, 0, 0x61, 0, 0x3e, 0, 0xe9, 0])],
  ['letters of a program that knows no UTF-8', bytes([0xe9])],
  ['an unknown encoding', bytes('<?xml version="1.0" encoding="x-none"?>é')],
])('reads %s', (_, file) => expect(decodeText(file).replace(/^<.*>/, '')).toBe('é'))

// The replacement character is itself valid UTF-8 here, so finding one in the text does not prove
// that the wrong encoding was chosen.
it('leaves alone what was broken before the file was written', () =>
  expect(decodeText(bytes('{"name": "\ufffdtape"}'))).toBe('{"name": "\ufffdtape"}'))

// The name ends at its first dot, so "stage.day1.vl2" gives "stage". In "Stage 3 (loop)" the space
// and the bracket each become an underscore, hence two in a row.
it.each([
  ['/a/stage.day1.vl2', 'x', 'pdf', 'stage.pdf'],
  ['C:\\rally\\leg 2.vl2', '', 'gpx', 'leg 2.gpx'],
  ['', 'Stage 3 (loop)', 'pdf', 'Stage_3__loop_.pdf'],
  ['', '', 'vl2', 'Untitled.vl2'],
  ['', 'x'.repeat(300), 'vl2', `${'x'.repeat(200)}.vl2`],
])('%j named %j as %s is suggested as %s', (path, name, extension, expected) =>
  expect(suggestFileName(path, name, extension)).toBe(expected),
)

it('a suggested name keeps its letters, but is no path', () => {
  expect(safeFileName('Étape 1/2: "Nord"')).toBe('Étape 1_2_ _Nord_')
})

// Braces and escaped quotes inside a string do not count. "{a:1}" closes but is no JSON, and the
// search does not go on to the object behind it.
it.each([
  ['{"a":{"b":1}}{"a":{"b', { a: { b: 1 } }],
  ['x {"a":"}\\"{"} rest', { a: '}"{' }],
  ['{a:1}{"b":2}', null],
  ['{"a":1', null],
  ['none', null],
])('the leading object of %s', (text, value) => expect(parseLeadingJsonObject(text)).toEqual(value))

// An element that was cut off is dropped and the brackets around it are closed, so the finished
// {"c":1} stays. With no finished element inside there is nothing to keep.
it.each([
  ['{"a":[{"b":["x","y"]},{"b":[{"c":1},{"c":', { a: [{ b: ['x', 'y'] }, { b: [{ c: 1 }] }] }],
  ['{"a":[{"b":"}]"},{"b":"', { a: [{ b: '}]' }] }],
  ['{"a":[{"b":1}]}\0\0', { a: [{ b: 1 }] }],
  ['{"a":[{"b":1', undefined],
  ['', undefined],
])('what is left of %s', (text, value) => expect(parseBrokenJson(text)?.value).toEqual(value))
