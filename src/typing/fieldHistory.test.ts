/*
 * Checks how typed letters are grouped into words, and how undo and redo of those words take turns
 * with the roadbook's own steps. Most tests go through a small desk that keeps the text and caret,
 * tells the history before and after each letter as a real field would, and holds the roadbook's
 * last step for the test to set. The date test feeds the history directly.
 */
import { expect, test } from 'vitest'
import type { Command } from '@/utils/route/commands/command'
import { FieldHistory } from './fieldHistory'

/**
 * Every call must give a new object, since the history tells steps apart by identity.
 */
const step = (): Command => ({ execute() {}, undo() {} })

/** A field and the roadbook's last step, as one user has them before him. */
function openField(text = '') {
  // The history gets copies, never this object: it keeps what it is given as its states, so later
  // letters would otherwise rewrite the past.
  const field = { text, caret: text.length }
  const history = new FieldHistory({ ...field })
  const desk = {
    lastStep: undefined as Command | undefined,
    // Only the first letter replaces the selection from `from` to `to`; afterwards `to` moves
    // along with the caret.
    type(letters: string, from = field.text.length, to = from) {
      field.caret = from
      for (const letter of letters) {
        history.begin({ ...field })
        field.text = field.text.slice(0, field.caret) + letter + field.text.slice(to)
        to = ++field.caret
        history.add({ ...field, after: desk.lastStep })
      }
    },
    /** What the field says afterwards; undefined where it is the roadbook's turn. */
    press(command: 'undo' | 'redo') {
      // `next` only looks up the state; without `goTo` the history would stay where it was, and
      // the following press would find a text that does not match.
      const typed = history.next(command, field.text, desk.lastStep)
      if (!typed) return undefined
      history.goTo(typed)
      Object.assign(field, typed)
      return field.text
    },
    say: (other: string) => (field.text = other),
    // `follow` needs the step before as well as the new one, so the desk's own step changes last.
    store(now: Command) {
      history.follow(desk.lastStep, now)
      desk.lastStep = now
    },
  }
  return desk
}

test('words are taken back one by one, also those put in between and over others', () => {
  const field = openField('Camp')
  field.type(' one two')
  field.type('far ', 5)
  // Replacing "Camp" by "B" makes the text three letters shorter, not one longer, so a new word
  // begins there.
  field.type('Bivouac', 0, 4)
  const texts = ['Camp far one two', 'Camp one two', 'Camp one ', 'Camp', undefined]
  expect(texts.map(() => field.press('undo'))).toEqual(texts)
  const again = ['Camp one ', 'Camp one two', 'Camp far one two', 'Bivouac far one two', undefined]
  expect(again.map(() => field.press('redo'))).toEqual(again)
})

test('what is typed after an undo takes the place of what was taken back', () => {
  const field = openField('Camp')
  field.type(' one two')
  field.press('undo')
  // The undo has ended the word, so "x" becomes a state of its own after "Camp one ", and adding
  // it cuts off the "two" that could be redone.
  field.type('x')
  expect(field.press('redo')).toBeUndefined()
  expect([field.press('undo'), field.press('undo')]).toEqual(['Camp one ', 'Camp'])
})

test("words and the roadbook's steps are taken back in the order in which they came", () => {
  const field = openField()
  const [units, colour] = [step(), step()]
  field.type('one ')
  field.lastStep = units
  field.type('two')
  field.lastStep = colour
  // "two" was typed after `units`, but `colour` is now the last step, so the roadbook has to go
  // back first.
  expect(field.press('undo')).toBeUndefined()
  field.lastStep = units
  expect([field.press('undo'), field.press('undo')]).toEqual(['one ', undefined])
  field.lastStep = undefined
  expect([field.press('undo'), field.press('undo')]).toEqual(['', undefined])

  expect([field.press('redo'), field.press('redo')]).toEqual(['one ', undefined])
  field.lastStep = units
  expect(field.press('redo')).toBe('one two')
})

test('what has come into the field in another way is left alone', () => {
  const field = openField()
  field.type('Bivouac')
  field.say('Finish')
  expect(field.press('undo')).toBeUndefined()
  // Before this letter the history finds "Finish" where it knew "Bivouac", and starts again from
  // there.
  field.type('!')
  expect([field.press('undo'), field.press('undo')]).toEqual(['Finish', undefined])
})

test('a step that stores the words is no newer than they are', () => {
  const field = openField()
  field.type('one ')
  field.lastStep = step()
  field.store(step())
  field.type('two')
  expect([field.press('undo'), field.press('undo')]).toEqual(['one ', ''])
})

test('a date is taken back whole, however often it changed while it was typed', () => {
  const history = new FieldHistory({ text: '2026-03-07', caret: null }, true)
  // The first change adds a state and the next three overwrite it, so only 2027-04-05 is left to
  // go back to. After `endWord` the emptied field is a state of its own.
  for (const text of ['2026-04-07', '', '0002-04-05', '2027-04-05']) history.add({ text, caret: null })
  history.endWord()
  history.add({ text: '', caret: null })
  const undo = (text: string) => {
    const date = history.next('undo', text, undefined)
    if (date) history.goTo(date)
    return date?.text
  }
  expect([undo(''), undo('2027-04-05'), undo('2026-03-07')]).toEqual(['2027-04-05', '2026-03-07', undefined])
})
