/*
 * Drives the history with commands that push a number onto a list and pop it again, so the list
 * shows which steps are applied and in which order. The cases cover the size limit, redo after new
 * or refused edits, and steps joined from several edits.
 */
import { expect, test } from 'vitest'
import { getEmptyRoute } from '@/model/emptyRoute'
import type { OpenRoadbook } from './command'
import { CommandHistory } from './commandHistory'

/**
 * A negative step makes a command that refuses. Undo pops whatever is last, so the list comes out
 * right only if steps are undone newest first.
 */
function openHistory() {
  const applied: number[] = []
  const state = { needsSave: false, roadbook: getEmptyRoute() } as OpenRoadbook
  const history = new CommandHistory()
  history.reset(state, {})
  const run = (step: number) =>
    history.executeCommand({
      execute: () => (step < 0 ? false : void applied.push(step)),
      undo: () => void applied.pop(),
    })
  return { history, state, applied, run }
}

// The 101st step pushes step 0 out of the buffer: its edit stays applied but can't be undone.
test('a hundred steps can be taken back, and no more', () => {
  const { history, applied, run } = openHistory()
  for (let step = 0; step <= 100; step++) run(step)
  while (history.canUndo()) history.undo()
  expect(applied).toEqual([0])
  while (history.canRedo()) history.redo()
  expect(applied).toHaveLength(101)
})

test('a new edit takes the place of undone ones, a refused one leaves them', () => {
  const { history, state, applied, run } = openHistory()
  for (const step of [1, 2, 3, 4, 5]) run(step)
  for (let undone = 0; undone < 3; undone++) history.undo()
  state.needsSave = false
  run(-1)
  expect([history.canRedo(), state.needsSave]).toEqual([true, false])
  run(6)
  expect([history.canRedo(), state.needsSave]).toEqual([false, true])
  history.redo()
  expect(applied).toEqual([1, 2, 6])
})

test('a step that came to nothing leaves what could be redone before it', () => {
  const { history, applied, run } = openHistory()
  for (const step of [1, 2, 3]) run(step)
  history.undo()
  history.undo()
  // Both edits join into one step, so a single takeBack removes 4 and 5 and brings back 2 and 3
  // for redo.
  const step = history.stepOf(() => [4, 5].forEach(run))
  history.takeBack(step)
  history.redo()
  history.redo()
  expect([applied, history.canRedo()]).toEqual([[1, 2, 3], false])

  run(4)
  history.takeBack(step)
  expect(applied).toEqual([1, 2, 3, 4])
})

test('an edit that amends the last step is taken back and done again with it', () => {
  const { history, applied, run } = openHistory()
  run(1)
  let step = history.amend(undefined, () => run(2))
  for (const letter of [3, 4]) step = history.amend(step, () => run(letter))
  history.undo()
  expect(applied).toEqual([1])
  history.redo()
  expect(applied).toEqual([1, 2, 3, 4])

  expect(history.amend(undefined, () => run(-1))).toBeUndefined()

  // Step 5 is now the last, so 6 can't join the older step and becomes one of its own: four steps
  // in all.
  run(5)
  history.amend(step, () => run(6))
  history.undo()
  expect([applied, history.commands.length]).toEqual([[1, 2, 3, 4, 5], 4])
})
