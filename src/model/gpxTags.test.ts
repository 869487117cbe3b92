/*
 * Checks how tags are recognised by name and value, and how they are gathered from a waypoint's
 * icons.
 */
import { expect, it } from 'vitest'
import { icons } from '../../test/fixtures/icons'
import type { IconElement } from './elements'
import { collectGpxTags, hasTag } from './gpxTags'

// The name must be followed by a delimiter, so `ass` does not match `<assistance/>`, and the match
// starts at the beginning of the tag, which rules out `see <dss/>`.
it.each([
  [['<danger>2</danger>'], 'danger', '2', true],
  [['<danger>2</danger>'], 'danger', '3', false],
  [["<dss open='${open}'/>"], 'dss', undefined, true],
  [['<openrally:reset>0</openrally:reset>'], 'reset', undefined, true],
  [['< fz/>'], 'fz', undefined, true],
  [['<assistance/>'], 'ass', undefined, false],
  [['see <dss/>'], 'dss', undefined, false],
  [[], 'dss', undefined, false],
])('%j carries %s %s: %s', (tags, name, value, expected) => {
  expect(hasTag(tags, name, value)).toBe(expected)
})

it('lists the tags of notes, tulip and control icon once each', () => {
  const icon = (gpx_tags: string): IconElement => ({ type: 'Icon', eId: '1', gpx_tags })
  const tags = collectGpxTags({
    tulip: { elements: [icon('<radio/>,<fz/>')] },
    notes: { elements: [icon('<danger>3</danger>,,<fz/>')] },
    waypointIcon: { ...icons.stageStart, gpx_tags: '<dss/>', eId: '2' },
  })
  // `<fz/>` keeps its place from the notes when the tulip repeats it, and the gap between two
  // commas adds nothing.
  expect(tags).toEqual(['<danger>3</danger>', '<fz/>', '<radio/>', '<dss/>'])
})
