/*
 * Times the reading of a GPX track, with simplification on, whose waypoints lie a little off its
 * points. The GPX is written once by the program's own serializer.
 */
import { deserialize } from '@/serializers/openrally/deserialize'
import { serialize } from '@/serializers/openrally/serialize'
import { makeRoute } from '../test/fixtures/makeRoute'
import type { TimeFigure } from './shared/figure'

const figure: TimeFigure = {
  name: 'reading a GPX track with 500 waypoints beside it',
  limitMs: 1500,
  async prepare() {
    const route = makeRoute({ points: 50_000, waypoints: 500 })
    const track = await serialize(route, { device: 'Garmin', capturePicture: async () => '' })
    // Puts a 9 after the third decimal of each waypoint's latitude: 45.123456 becomes 45.1239456.
    // The pattern has one group, so $19 means $1 and then a 9.
    const beside = track.replace(/<wpt lat="(\d+\.\d\d\d)/g, '<wpt lat="$19')
    return { run: () => deserialize(beside, { simplifyTrack: true }) }
  },
}
export default figure
