import { expect, test, vi } from 'vitest'
import { track } from './telemetry'
import {
  importFormatOfPath,
  mapSourceOf,
  reportExport,
  reportMapSource,
  reportRoadbookOpened,
  sizeBucket,
} from './analytics'
import { mapHostOf } from '@/utils/map/publicTileServices'

vi.mock('./telemetry', () => ({ track: vi.fn() }))

test('counts fall into size classes', () => {
  const counts = [undefined, NaN, 0, 1, 50, 51, 200, 201, 500, 501, 2000, 2001]
  expect(counts.map(sizeBucket)).toEqual(
    '0 0 0 1-50 1-50 51-200 51-200 201-500 201-500 501-2000 501-2000 2000+'.split(' '),
  )
})

test.each([
  ['https://{s}.tile.openstreetmap.org/{z}/{x}/{y}.png', 'openstreetmap'],
  ['https://eviltile.openstreetmap.org.example.com/{z}', 'other'],
  ['https://mytile.openstreetmap.orgx/{z}', 'other'],
  ['https://tiles.club-of-mr-smith.example/{z}/{x}/{y}', 'other'],
  ['not an address', 'other'],
])('%s is reported as %s', (template, name) => expect(mapHostOf(template)).toBe(name))

test('only words of the lists leave the program', () => {
  reportExport({ format: 'openrally_gpx', device: 'RBP', roadbookFormat: 'road_rally' })
  reportExport({ format: 'kml', waypointCount: 3 })
  reportExport({ format: 'plain_gpx', device: 'constructor' })
  reportMapSource({ customUrl: 'https://user:secret@home.example/{z}', tms: true })
  reportRoadbookOpened({ importedFrom: importFormatOfPath('/home/me/My Rally.TLP') })
  expect(vi.mocked(track).mock.calls).toEqual([
    [
      'roadbook_exported',
      {
        export_format: 'openrally_gpx',
        export_device: 'Roadbook Project',
        export_target: 'rally_device',
        roadbook_format: 'road_rally',
      },
    ],
    ['roadbook_exported', { export_format: 'kml', export_target: 'file', roadbook_size: '1-50' }],
    [
      'roadbook_exported',
      { export_format: 'plain_gpx', export_device: 'other', export_target: 'rally_device' },
    ],
    ['map_source_selected', { map_source: 'custom_tms', map_host: 'other' }],
    ['roadbook_opened', { roadbook_format: 'cross_country', roadbook_size: '0', import_format: 'tulip' }],
  ])
  expect(mapSourceOf('map-src-cyclosm')).toBe('cyclosm')
  expect(mapSourceOf('map-src-secret')).toBe('other')
})
