/*
 * Checks that the stored measurements match what `inkOf` finds in the SVG files now. Their paths
 * are relative to the working directory.
 */
import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import iconInk from '@/serializers/rivernotes/pictures/iconInk.json'
import { iconTargets } from '@/serializers/rivernotes/pictures/pictureMap'
import { inkOf } from './ink.js'

it('is known of every icon that takes the place of a drawn one, as it is drawn now', () => {
  const measured = iconTargets().map((src) => [src, inkOf(readFileSync(`resources${src}`, 'utf8'))])
  expect(iconInk).toEqual(Object.fromEntries(measured))
})
