/*
 * Checks how a picture reference is judged before it goes into a PDF. One table holds each
 * reference against the kind found in its first bytes and against the answer whether it must be
 * redrawn. The helpers build data URLs from a few header bytes, since no pixels are read.
 */
import { expect, it } from 'vitest'
import { cleanDataUrl, needsPlainPng, sniffDataUrl } from './pdfSafeImage'

const url = (bytes: string, type = 'image/png') => `data:${type};base64,${btoa(bytes)}`
/**
 * Four bytes of signature and 20 zeros put the depth at byte 24, the colours at 25 and the
 * interlace at 28, where `rasterKind` reads them.
 */
const png = (depth: number, colours: number, interlace: number) =>
  url(`\x89PNG${'\0'.repeat(20)}${String.fromCharCode(depth, colours, 0, 0, interlace)}${'\0'.repeat(40)}`)
const photo = (order: string, orientation: string) =>
  url(`\xff\xd8\xff\xe1\0\x22Exif\0\0${order}\0\x2a\0\0\0\x08\0\x01${orientation}`, 'image/jpeg')

// Interlacing is asked before depth and colours, so 16, 4, 1 gives `png-interlaced`, not
// `png-unusual`.
it.each([
  ['a plain PNG', png(8, 6, 0), 'png', false],
  ['16 bits a channel', png(16, 2, 0), 'png-unusual', true],
  ['grey with alpha', png(8, 4, 0), 'png-unusual', true],
  ['interlaced', png(16, 4, 1), 'png-interlaced', true],
  ['a JPEG that calls itself PNG', url('\xff\xd8\xff'), 'jpeg', false],
  ['a photo held upright', photo('II', '\x12\x01\x03\0\x01\0\0\0\x06\0\0\0'), 'jpeg-turned', true],
  ['the same of another camera', photo('MM', '\x01\x12\0\x03\0\0\0\x01\0\x08\0\0'), 'jpeg-turned', true],
  ['a photo held level', photo('MM', '\x01\x12\0\x03\0\0\0\x01\0\x01\0\0'), 'jpeg', false],
  ['a WebP', url('RIFF\0\0\0\0WEBP'), 'webp', true],
  ['a GIF', url('GIF89a'), 'gif', true],
  ['an SVG without its type', url('  <svg xmlns=""/>', 'text/plain'), 'svg', false],
  ['an SVG as plain text', 'data:image/svg+xml;charset=utf-8,<svg/>', 'svg', false],
  ['something else', url('hello'), 'other', true],
  ['no base64', 'data:image/png;base64,****', 'other', true],
  ['no payload', 'data:image/png', 'other', true],
  ['the address of a PNG', '/icons/a.png', null, true],
  ['the address of an SVG', '/icons/a.svg?1', null, false],
  ['nothing', '  ', null, false],
  ['no text', 5, null, false],
])('%s', (_, reference, kind, isRedrawn) => {
  expect(sniffDataUrl(reference)).toBe(kind)
  expect(needsPlainPng(reference)).toBe(isRedrawn)
})

it('cleans the payload of an icon that came in lines', () => {
  expect(cleanDataUrl('data:image/png;base64,AB+/\nCD==\r\n')).toBe('data:image/png;base64,AB+/CD==')
  // The lone "%" at the end makes decoding fail for the whole payload, so only the signs go and
  // "0A" stays as letters.
  expect(cleanDataUrl('data:image/png;base64,AB%0ACD%')).toBe('data:image/png;base64,AB0ACD')
  expect(cleanDataUrl('data:image/png;base64,AB%0ACD')).toBe('data:image/png;base64,ABCD')
  for (const other of ['/icons/a b.svg', 'data:image/svg+xml,<svg a="1"/>', undefined])
    expect(cleanDataUrl(other)).toBe(other)
})
