/*
 * Sends three pieces of work through one queue, the middle one failing, and checks their order.
 */
import { expect, it } from 'vitest'
import { Queue } from './queue'
import { sleep } from './sleep'

it('does one thing after the other, also behind one that fails', async () => {
  const queue = new Queue()
  const done: string[] = []
  // This one waits 5 ms, so work done side by side would put 'slow' last.
  const slow = queue.add(async () => {
    await sleep(5)
    done.push('slow')
  })
  const refused = queue.add(() => {
    done.push('refused')
    throw new Error('No')
  })
  const last = queue.add(() => done.push('last'))
  expect(queue.isBusy).toBe(true)
  await expect(refused).rejects.toThrow('No')
  await Promise.all([slow, last, queue.settled()])
  expect(done).toEqual(['slow', 'refused', 'last'])
  expect(queue.isBusy).toBe(false)
})
