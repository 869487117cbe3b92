/*
 * Times the export of a large roadbook as an FIA dataset. The route and the event's details are
 * made once and shared by all runs, so only fiaExportFromRoadbook is on the clock.
 */
import { fiaExportFromRoadbook } from '@/fiaDataset/exportRoadbook'
import { makeRoute } from '../test/fixtures/makeRoute'
import { settle } from '../test/fixtures/settle'
import type { TimeFigure } from './shared/figure'

const figure: TimeFigure = {
  name: 'the large roadbook as an FIA dataset',
  limitMs: 2000,
  prepare() {
    const route = makeRoute({ points: 50_000, waypoints: 500 })
    // Settled here, ahead of the runs, so that this work isn't counted as part of the export.
    settle(route)
    const details = {
      eventId: '1b9d6bcd-bbfd-4b2d-9b5d-ab8dfbbd4bed',
      eventName: 'Desert Cup',
      startDate: '2025-06-14',
      endDate: '2025-06-14',
      location: 'Tozeur',
      iocCountryCode: 'TUN',
      timeZone: 'Africa/Tunis',
    }
    return { run: () => fiaExportFromRoadbook(route, details) }
  },
}
export default figure
