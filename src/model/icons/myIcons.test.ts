/*
 * Checks that rearranging and adding icons keep them in folder order, with short strings of ids
 * standing for whole lists.
 */
import { expect, it } from 'vitest'
import type { IconRecord } from './iconRecord'
import { folderOf, rearrangeIcon, withIcons } from './myIcons'

/**
 * The picture is derived from the id, so icons with different ids also differ in what `withIcons`
 * compares.
 */
const icon = (id: string, folder?: string): IconRecord => ({ id, name: '', src: `data:${id}`, folder })
const ids = (icons: readonly IconRecord[]) => icons.map(({ id }) => id).join('')

it.each([
  ['AMBTC', 'T', 'ABTMC'],
  ['ATBM', 'T', 'AMTB'],
  ['AMB', 'M', 'AMB'],
  ['AMB', null, 'ABM'],
  ['AMB', 'gone', 'ABM'],
  ['AB', 'B', 'AB'],
])('in %s, M let go on %s gives %s', (before, onto, after) => {
  expect(
    ids(
      rearrangeIcon(
        [...before].map((id) => icon(id)),
        'M',
        onto,
        '__MY_ICONS',
      ),
    ),
  ).toBe(after)
})

it('takes an icon into the folder of the one that it is let go on', () => {
  const moved = rearrangeIcon([icon('T', '__MY_ICONS_1'), icon('M'), icon('A')], 'M', 'T', '__MY_ICONS')
  // "__MY_ICONS" has 10 characters, so the slice leaves nothing for the main folder and "_1" for
  // the first numbered one.
  expect(moved.map((one) => one.id + folderOf(one).slice(10))).toEqual(['A', 'T_1', 'M_1'])
})

it('keeps a picture once in each folder', () => {
  const known = icon('a')
  // The same picture under another id: in the same folder the known icon is given back, in another
  // folder it counts as new.
  const twin = { ...known, id: 'b' }
  const elsewhere = { ...twin, folder: '__MY_ICONS_2' }
  const { icons, given } = withIcons([known], [twin, elsewhere])
  expect(given).toEqual([known, elsewhere])
  expect(icons).toEqual([known, elsewhere])
})
