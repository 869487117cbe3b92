/*
 * Holds pathTexts against Node's own path module, once by the rules of each system. No expected
 * result is written down: Node's answer is the standard, so a new sample needs only its text.
 * Single paths go through the functions that take one, and pairs of samples through relative and
 * joinPath.
 */
import { posix, win32 } from 'node:path'
import { expect, test } from 'vitest'
import { pathTexts } from './pathText'

const samples = {
  posix: [
    '',
    '/',
    '.',
    '..',
    'a',
    'a/b.vl2',
    '/a//b/../c/',
    '../x/./y',
    '.hidden',
    'x.',
    '/a/b/c.tar.gz',
    '/../a',
    'a/..',
  ],
  win32: [
    '',
    '.',
    'a\\b.gpx',
    'C:\\',
    'C:\\a\\..\\b/',
    'c:/Users/me/x.vl2',
    '\\a\\b',
    '\\\\srv\\share\\a\\b.kml',
    '..\\x',
    'D:\\other',
    'C:\\a\\b\\.c',
    'C:\\a\\..\\..\\b',
  ],
}

test.each([
  ['posix', posix],
  ['win32', win32],
] as const)('path texts answer as Node does on %s', (name, node) => {
  // A fixed folder on both sides keeps the results independent of where the tests run.
  const folder = name === 'win32' ? 'C:\\work\\dir' : '/work/dir'
  const ours = pathTexts(name === 'win32', folder)
  for (const path of samples[name]) {
    const tell = `for ${JSON.stringify(path)}`
    expect(ours.normalize(path), `normalize ${tell}`).toBe(node.normalize(path))
    expect(ours.dirname(path), `dirname ${tell}`).toBe(node.dirname(path))
    expect(ours.basename(path, '.vl2'), `basename ${tell}`).toBe(node.basename(path, '.vl2'))
    expect(ours.extname(path), `extname ${tell}`).toBe(node.extname(path))
    expect(ours.isAbsolute(path), `isAbsolute ${tell}`).toBe(node.isAbsolute(path))
    expect(ours.resolve(path, 'x'), `resolve ${tell}`).toBe(node.resolve(folder, path, 'x'))
    for (const other of samples[name]) {
      // Node would complete relative paths with the process's own folder, so both are resolved
      // against the shared one first.
      const [from, to] = [node.resolve(folder, path), node.resolve(folder, other)]
      expect(ours.relative(path, other), `relative ${tell} to ${other}`).toBe(node.relative(from, to))
      // Joining is compared only for a second piece that is relative and not empty.
      if (other !== '' && !node.isAbsolute(other))
        expect(ours.joinPath(path, other), `join ${tell} and ${other}`).toBe(node.join(path, other))
    }
  }
})
