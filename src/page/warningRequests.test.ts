/*
 * Sends a warning request through the shared emitter and follows it by way of the question list to
 * the result event.
 */
import { expect, it } from 'vitest'
import { emitter } from '@/emitter'
import { questions } from '@/stores/questions'
import { answerWarningRequests } from './warningRequests'

it('shows a warning for an event and answers by another', async () => {
  answerWarningRequests()
  const answered = new Promise((resolve) => emitter.on('high-track-point-count-result', resolve))
  emitter.emit('show-high-track-point-count', { count: 40_000, after: 9000 })
  expect(questions[0]!.trackPoints).toEqual({ before: 40_000, after: 9000 })
  questions[0]!.answer({ confirmed: true, dontAskAgain: true })
  expect(await answered).toEqual({ confirmed: true, dontAskAgain: true })

  // A bare number says nothing of a count after cleanup, so trackPoints stays undefined and the
  // text names the count.
  emitter.emit('show-high-track-point-count', 40_000)
  expect(questions[0]).toMatchObject({
    trackPoints: undefined,
    text: { 0: expect.stringContaining('40,000') as string },
  })
})
