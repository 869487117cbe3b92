/*
 * Checks how long a refusal to load pictures holds, with `ask` replaced by one that always
 * declines.
 */
import { expect, test, vi } from 'vitest'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { ask } from './questions'
import { askForPictures, askForPicturesAnew } from './webPictures'

vi.mock('./questions', () => ({ ask: vi.fn(() => Promise.resolve({ confirmed: false })) }))

test('what was left out is asked for again when a roadbook is opened, and not when its rows are copied', async () => {
  const waypoint = getEmptyWaypoint()
  waypoint.notes.backgroundImageUrl = 'https://example.org/background.png'
  await askForPicturesAnew([waypoint])
  // The refused address is now in `leftOut`, so nothing remains to ask; askForPicturesAnew clears
  // that set first.
  await askForPictures([waypoint])
  expect(ask).toHaveBeenCalledTimes(1)
  await askForPicturesAnew([waypoint])
  expect(ask).toHaveBeenCalledTimes(2)
})
