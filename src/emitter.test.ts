/*
 * Checks that a delivery keeps to the handlers it began with.
 */
import { expect, test, vi } from 'vitest'
import { emitter } from './emitter'

test('handlers that come and go during a delivery do not change it', () => {
  const [late, last] = [vi.fn(), vi.fn()]
  const first = vi.fn(() => {
    emitter.off('atr-edit', first)
    emitter.on('atr-edit', late)
  })
  emitter.on('atr-edit', first)
  emitter.on('atr-edit', last)
  // A handler that was never added: `first` and `last` must stay.
  emitter.off('atr-edit', vi.fn())
  emitter.emit('atr-edit', 'a')
  emitter.emit('atr-edit', 'b')
  // `late` misses 'a', as it was added while 'a' was being delivered.
  expect([first, late, last].map(({ mock }) => mock.calls)).toEqual([[['a']], [['b']], [['a'], ['b']]])
  emitter.off('atr-edit')
  emitter.emit('atr-edit', 'c')
  expect(last).toHaveBeenCalledTimes(2)
})
