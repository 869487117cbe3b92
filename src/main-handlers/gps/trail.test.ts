/*
 * Checks which fixes a trail keeps and what a second trail reads back from the same file.
 */
import { appendFileSync, existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import type { GpsFix } from '@/utils/gps/fix'
import { Trail } from './trail'

it('outlives a power cut, and keeps no place twice', () => {
  const folder = mkdtempSync(join(tmpdir(), 'trail-'))
  const path = join(folder, 'trail.jsonl')
  const trail = new Trail(path)
  const pass = (lat: number, receivedAt: number, valid = true) =>
    trail.add({ lat, lon: 6, valid, receivedAt } as GpsFix)
  pass(45, 1)
  pass(45, 2)
  pass(46, 3)
  pass(47, 4, false)
  pass(48, 5)
  // Half a line and zeros, which reading has to skip.
  appendFileSync(path, '{"lat":49,"lo\0\0')
  const since = (time: number) => new Trail(path).since(time).map(({ lat }) => lat)
  // The second 45 is the same place and 47 is invalid. Time 2 starts with the fix of time 1, the
  // last one until then; time 9 starts with the last of all.
  expect([since(0), since(2), since(9)]).toEqual([[45, 46, 48], [45, 46, 48], [48]])
  trail.forget()
  expect(existsSync(path)).toBe(false)
  rmSync(folder, { recursive: true })
})
