import { expect, it } from 'vitest'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { copiedText, readCopied } from './copiedWaypoints'

it('keeps the texts that the author has taken over', () => {
  const [waypoint] = makeRoute({ points: 2 }).waypoints
  const overridenSmartTags = new Map([['tc', true]])
  const [pasted] = readCopied(copiedText([{ ...waypoint!, overridenSmartTags, t_ordinal: 7 }]))
  expect(pasted).toMatchObject({ t_uuid: waypoint!.t_uuid, tulip: waypoint!.tulip, overridenSmartTags })
  expect(pasted!.t_ordinal).toBeUndefined()
})

it.each(['', 'Turn left', '[]', '[null]', '{"waypointid": 1}', '[{"type": "Text", "text": "x"}]'])(
  'finds no waypoints in %j',
  (text) => expect(readCopied(text)).toEqual([]),
)
