/*
 * Runs the overlayFile action on four files from a fixture and checks the list of overlays, the
 * toasts and the loader. The first dispatch takes up all files, the second repeats a path that is
 * already listed and must add nothing.
 */
import { expect, it, vi } from 'vitest'
import { serialize } from '@/serializers/json/serialize'
import { createProgramStore } from '@/stores/createProgramStore'
import { toasts } from '@/toasts'
import { sitDown } from '../../../../test/fixtures/disk'
import { makeRoute } from '../../../../test/fixtures/makeRoute'

it('shows every file that can be read, once, and names the others', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // 700 placemarks exceed the limit of 600 in readOverlay.ts, so this file must come back cut and
  // with a warning.
  const placemarks = '<Placemark><Point><coordinates>7,45</coordinates></Point></Placemark>'.repeat(700)
  const instructions = [
    { lat: 45, long: 7 },
    { lat: 45.01, long: 7, instruction: true },
  ]
  const desk = sitDown({
    '/home/leg.vl2': serialize(makeRoute({ points: 30, waypoints: 5 })),
    '/home/broken.gpx': 'PK',
    '/home/posts.kml': `<kml><Document>${placemarks}</Document></kml>`,
    '/home/other.tlp': JSON.stringify({ instructions }),
  })
  const store = createProgramStore()
  const { view } = store.state
  desk.choices = [...desk.files.keys()]
  await store.dispatch('overlayFile')
  expect(view.overlayFiles.map(({ filename, markerCount }) => [filename, markerCount])).toEqual([
    ['leg.vl2', 5],
    ['posts.kml', 600],
    ['other.tlp', 2],
  ])
  // The warning for posts.kml stands first although broken.gpx is read before it.
  expect(toasts.map(({ text }) => text)).toEqual([
    'posts.kml: The map shows only the first 600 points of the file.',
    expect.stringMatching(/^broken.gpx: Failed to Open File/),
  ])

  await store.dispatch('overlayFile', '/home/leg.vl2')
  expect(view.overlayFiles).toHaveLength(3)
  expect(view.loaderVisible).toBe(false)
})
