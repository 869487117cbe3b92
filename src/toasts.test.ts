/*
 * Checks which notices are shown and which wait when more than three are raised. The lists belong
 * to the module and outlive a test: emptying `toasts` leaves the waiting ones, so a following test
 * relies on none being left over.
 */
import { expect, test } from 'vitest'
import { closeToast, toast, toasts } from '@/toasts'

test('three notices stand at once, the newest on top; the others wait their turn', () => {
  const shown = () => toasts.map(({ text }) => text)
  for (const text of ['1', '2', '3', '4']) toast.info(text)
  expect(shown()).toEqual(['3', '2', '1'])
  closeToast(toasts[2]!.id)
  expect(shown()).toEqual(['4', '3', '2'])
})

test('a notice stays until it can be read, a warning until it is closed', () => {
  toasts.length = 0
  toast.success('Saved')
  toast.error('x'.repeat(200))
  toast.warning('Careful')
  // Newest first: a warning has no time, 200 letters at 50 ms make 10,000, and the 250 ms of
  // 'Saved' are raised to 2000.
  expect(toasts.map(({ stays }) => stays)).toEqual([Infinity, 10_000, 2000])
})

test('what passes by itself is seen at once, beside warnings that stand, and none stands twice', () => {
  toasts.length = 0
  for (const text of ['1', '2', '3', '2']) toast.warning(text)
  const loading = toast.info('Loading')
  // The repeated '2' moved to the top, so '1' was lowest and made room.
  expect(toasts.map(({ text }) => text)).toEqual(['Loading', '2', '3'])
  toast.error('Not saved')
  toast.error('Not read')
  closeToast(loading)
  for (const { id, kind } of [...toasts]) if (kind === 'error') closeToast(id)
  expect(toasts.map(({ text }) => text).sort()).toEqual(['1', '2', '3'])
})

test('an error is seen at once, however many warnings stand', () => {
  toasts.length = 0
  for (const text of ['1', '2', '3', '4']) toast.warning(text)
  toast.error('Not saved')
  expect(toasts.map(({ text }) => text)).toEqual(['Not saved', '3', '2'])
  // The displaced '1' went to the front of the queue, so it returns before '4'.
  closeToast(toasts[0]!.id)
  expect(toasts.map(({ text }) => text)).toEqual(['1', '3', '2'])
})
