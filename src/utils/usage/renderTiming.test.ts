/*
 * Checks the text of the timing report against a fake clock, and the limit on notes. The ledger is
 * shared by the whole module, so it is emptied after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { beginPhase, countEvent, noteFact, renderTimingReport, resetRenderTiming } from './renderTiming'

afterEach(() => {
  resetRenderTiming()
  vi.useRealTimers()
})

test('the report adds up phases and counters, the largest first', () => {
  // Time now passes only when advanced, which makes the durations exact.
  vi.useFakeTimers()
  for (const took of [10, 20, 60]) {
    const end = beginPhase('renderPass.tulip')
    vi.advanceTimersByTime(took)
    end()
    // Ending twice must not count twice: three phases of 10, 20 and 60 give 90 in total, 30 on
    // average.
    end()
  }
  const endLong = beginPhase('a phase whose name is longer than its column')
  vi.advanceTimersByTime(200)
  endLong()
  countEvent('canvas.init')
  countEvent('visible.tulip', 5)
  const lines = renderTimingReport({ roadbook: 'Stage 2', iconCache: { hits: 1 } }).split('\n')
  // The first two lines are skipped, as the second holds the current time.
  expect(lines.slice(2)).toEqual([
    'roadbook: Stage 2',
    'iconCache: {"hits":1}',
    '',
    'PHASES (sorted by total time)',
    'phase                                      count    total ms    avg ms    max ms',
    'a phase whose name is longer than its column       1         200     200.0     200.0',
    'renderPass.tulip                               3          90      30.0      60.0',
    '',
    'COUNTERS',
    'visible.tulip                                  5',
    'canvas.init                                    1',
    '',
  ])
})

test('two hundred notes are kept and no more', () => {
  // Notes 0 to 199 fill the room; the 201st is dropped.
  for (let i = 0; i < 201; i++) noteFact(`fact ${i}`)
  const report = renderTimingReport()
  expect(report).toContain('  fact 199\n')
  expect(report).not.toContain('fact 200')
})
