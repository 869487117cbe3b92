/*
 * Checks how the organiser's column lines up its icons, what its codes hold and when a code still
 * counts as blank. Icons enter through dropOrganizerIcon, which arranges the whole column anew at
 * each drop.
 */
import { expect, test } from 'vitest'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { IconElement } from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { Waypoint } from '@/model/types'
import { arrangeOrganizerNotes, dropOrganizerIcon, isPlaceholderCode, qrPayloadFor } from './organizerNotes'

/**
 * The path under /icons/ is what isPlaceholderCode looks for.
 */
const record = (name: string): IconRecord => ({ id: name, name, src: `/icons/${name}.svg` })
const waypoint: Waypoint = { ...getEmptyWaypoint(), lat: 45.5, lon: 6, customURL: 'https://crew.example' }

test('codes stand on the right, large enough to scan, and all other icons in the middle of the rest', () => {
  const names = ['Marshal', 'QR GPS', 'Radio Point']
  const dropped = names.reduce((now, name) => dropOrganizerIcon(now, record(name), name), waypoint)
  const places = (dropped.organizerNotes!.elements as IconElement[]).map(({ x, y, w }) => [x, y, w])
  // The code ends 7 from the right edge and leaves 7 to 134 for the others. Those take 35 + 3 + 35
  // = 73, so they begin at 7 + (127 - 73) / 2 = 34, and the first has its middle at 51.5.
  expect(places).toEqual([
    [51.5, 20.5, 35],
    [181, expect.closeTo(55.8), 88],
    [89.5, 20.5, 35],
  ])
  const text = { type: 'Text' as const, eId: 't', text: 'Gate', x: 1, y: 2 }
  const withText = { ...dropped, organizerNotes: { elements: [text, ...dropped.organizerNotes!.elements] } }
  // The very same object: only icons are replaced.
  expect(arrangeOrganizerNotes(withText).organizerNotes!.elements[0]).toBe(text)
})

test('a high picture ends above the boxes at the foot of the column', () => {
  const tall = { ...record('Own'), w: 50, h: 200 }
  const [icon] = dropOrganizerIcon(waypoint, tall, 'own').organizerNotes!.elements as IconElement[]
  // Four times as high as wide, with 107 of height to fill: 107 / 4 = 26.75 wide, and the middle
  // at 3 + 53.5.
  expect(icon).toMatchObject({ w: 26.75, h: 107, y: 56.5 })
})

// An icon's own address goes before the waypoint's; an empty one counts as none.
test.each([
  [record('QR GPS'), 'geo:45.5,6'],
  [{ ...record('QR URL'), options: { url: 'https://own.example' } }, 'https://own.example'],
  [{ ...record('QR Code'), options: { url: '' } }, 'https://crew.example'],
  [record('Marshal'), undefined],
])('%o holds %s', (icon, payload) =>
  expect(qrPayloadFor(icon, waypoint, 'https://maker.example')).toBe(payload),
)

test('a code with the palette’s picture encodes nothing yet', () => {
  const code = { ...record('QR URL'), type: 'Icon' as const, eId: '1' }
  expect(isPlaceholderCode(code)).toBe(true)
  expect(isPlaceholderCode({ ...code, src: 'data:image/png;base64,' })).toBe(false)
})
