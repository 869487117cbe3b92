/*
 * Joins two Connections within one process, so that each frame one end transmits goes straight to
 * `accept` of the other. The tests send texts long enough to be compressed and look at what
 * arrives, in which order, and how large the frames were.
 */
import { expect, test, vi } from 'vitest'
import { hostPacking } from '../hostPacking'
import { pagePacking } from '../page/pagePacking'
import { Connection, type Receiver } from './connection'
import type { Frame } from './packing'

/** A page and the host; `sizes` are those of the frames that have crossed. */
function link(host: Partial<Receiver>) {
  const sizes: number[] = []
  const silent: Receiver = { message: () => {}, request: () => undefined }
  const carry = (other: () => Connection) => (frame: Frame) => {
    sizes.push(frame.length)
    // Looked up only when a frame crosses, because `ends` has no value yet while the two
    // connections are built.
    other().accept(frame)
  }
  const ends: { page: Connection; host: Connection } = {
    page: new Connection(
      carry(() => ends.host),
      pagePacking,
      silent,
    ),
    host: new Connection(
      carry(() => ends.page),
      hostPacking,
      { ...silent, ...host },
    ),
  }
  return { ...ends, sizes }
}

/**
 * 200,000 lines of 18 characters make 3.6 million, well above the size from which `packer`
 * compresses.
 */
const large = '{"name": "Étape"}\n'.repeat(200_000)

test('a large text crosses both ways, small on the way', async () => {
  const { page, sizes } = link({ request: (_, [text]) => text })
  expect((await page.invoke('echo', large)) === large).toBe(true)
  expect(Math.max(...sizes)).toBeLessThan(large.length / 20)
})

test('messages arrive in the order in which they were sent, however long each one is', async () => {
  const heard: string[] = []
  const { page } = link({ message: (channel) => void heard.push(channel) })
  page.send('small')
  page.send('large', large)
  page.send('next')
  page.send('larger', large + large)
  // Sent behind the four messages, so its reply shows that they have been handled.
  await page.invoke('last')
  expect(heard).toEqual(['small', 'large', 'next', 'larger'])
})

test('a large text that cannot be compressed arrives as it is', async () => {
  // Must come before `link`, since `packer` takes `gzip` out of the packing when a connection is
  // built.
  const gzip = vi.spyOn(pagePacking, 'gzip').mockRejectedValueOnce(new RangeError('Out of memory'))
  const { page } = link({ request: (_, [text]) => (text as string).length })
  expect(await page.invoke('measure', large)).toBe(large.length)
  expect(gzip).toHaveBeenCalledOnce()
})
