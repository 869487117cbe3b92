/*
 * Exports a whole and a cut-off icon library on a simulated disk, and checks that only the whole
 * one reaches the target.
 */
import { expect, it } from 'vitest'
import { sitDown } from '../../../../test/fixtures/disk'
import { exportMyIconTab } from './iconSets'

it.each([
  ['whole', '{"icons":[{"id":"a","name":"a","src":"data:image/png;base64,AA=="}]}', true],
  ['cut off', '{"icons":[{"id":"a","name":"a","src":"data:im', false],
])('a library that is %s is only said to be exported if it can be imported', async (_, library, works) => {
  const desk = sitDown({ '/icons.json': library })
  // Makes the export look for its library at /icons.json, where the line above put it.
  platformAPI!.app.getPathSync = () => '/'
  const written = exportMyIconTab('/out.json')
  if (works) await written
  else await expect(written).rejects.toThrow()
  expect(desk.files.get('/out.json')).toBe(works ? library : undefined)
})
