import { expect, it } from 'vitest'
import { findIcons } from './findIcons'

const tab = (id: string, ...names: string[]) => ({
  id,
  name: id,
  icons: names.map((name) => ({ id: name, name, src: '' })),
})
const tabs = [
  tab('Signs', 'Street Lamp', 'Tree', ''),
  tab('Speed', 'End Speed Limit 50', 'Speed Limit 50', 'Tree'),
]

it.each([
  ['TREE', ['Tree', 'Street Lamp']],
  ['50 end', ['End Speed Limit 50']],
  ['speed ', ['Speed Limit 50', 'End Speed Limit 50']],
  ['speed l', ['Speed Limit 50', 'End Speed Limit 50']],
  ['dune', []],
])('%s finds %j', (text, names) => {
  expect(findIcons(tabs, text).map(({ name }) => name)).toEqual(names)
})
