/*
 * Checks that waypoints survive the way through the clipboard text and back, that foreign texts
 * yield none, and that just the icon pictures in use travel along.
 */
import { expect, it } from 'vitest'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { copiedText, readCopied } from './copiedWaypoints'

it('keeps the texts that the author has taken over', () => {
  const route = makeRoute({ points: 2 })
  const [waypoint] = route.waypoints
  // JSON has no maps, so this one comes back only if writing and reading agree on its form.
  const overridenSmartTags = new Map([['tc', true]])
  const copied = readCopied(copiedText([{ ...waypoint!, overridenSmartTags, t_ordinal: 7 }], route))
  const [pasted] = copied.waypoints
  expect(pasted).toMatchObject({ t_uuid: waypoint!.t_uuid, tulip: waypoint!.tulip, overridenSmartTags })
  expect(pasted!.t_ordinal).toBeUndefined()
})

// The first two aren't JSON, the next two have no usable first entry, then comes an object instead
// of a list, and last a list whose entry has no waypointid.
it.each(['', 'Turn left', '[]', '[null]', '{"waypointid": 1}', '[{"type": "Text", "text": "x"}]'])(
  'finds no waypoints in %j',
  (text) => expect(readCopied(text).waypoints).toEqual([]),
)

it('takes along the pictures that the roadbook keeps for its icons, and no others', () => {
  const route = makeRoute({ points: 2 })
  const [waypoint] = route.waypoints
  waypoint!.notes.elements.push({ type: 'Icon', eId: 'own', src: '', assetHash: 'ours' })
  route.iconAssets = { ours: 'data:image/png;base64,AAAA', theirs: 'data:image/png;base64,BBBB' }
  const copied = readCopied(copiedText([waypoint!], route))
  expect(copied).toMatchObject({
    current_style: 'cross_country',
    iconAssets: { ours: route.iconAssets.ours },
  })
  expect(copied.iconAssets).not.toHaveProperty('theirs')
  expect(copied.waypoints[0]).not.toHaveProperty('copiedFrom')
})
