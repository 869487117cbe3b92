/*
 * Times how 500 hand-drawn tulips are turned into a route. Preparation builds one section file,
 * with the same tulip and note at each waypoint, and parses it to an XML document. Each run then
 * deserializes that one document.
 */
import { deserializeWithSummary } from '@/serializers/rivernotes/deserialize'
import { drawn, route, sectionXml, xmlParser } from '../test/fixtures/rivernotes'
import type { TimeFigure } from './shared/figure'

/** A tulip as organisers draw them: the route, two roads, a hatching and a house. */
const tulip = [
  route(Array.from({ length: 20 }, (_, i) => `${134 + (i % 5)} ${150 - i * 7}`)),
  ...[20, 240].map((x) => drawn('line', { pos: '134 90', endpos: `${x} 60`, linewidth: 6, endsymbol: 4 })),
  ...Array.from({ length: 30 }, (_, i) =>
    drawn('line', { color: '0000FF', pos: `${20 + i * 5} 20`, endpos: `${25 + i * 5} 40`, linewidth: 2 }),
  ),
  drawn('rectangle', { pos: '200 10', endpos: '230 30', filled: 'true', fillcolor: '00808080' }),
].join('')

const figure: TimeFigure = {
  name: '500 drawn tulips of RiverNotes, made into tracks, roads and signs',
  limitMs: 1500,
  async prepare() {
    // Latitudes only, 1e-4 degrees apart. The waypoints below point into this list by index, at
    // every hundredth entry: the last is 499 * 100 = 49,900, still inside the 50,000.
    const track = Array.from({ length: 50_000 }, (_, i) => 45 + i * 1e-4)
    const notes = drawn('text', { pos: '10 20', text: 'Left of the well', size: 16 })
    const waypoints = Array.from({ length: 500 }, (_, i) => ({ at: i * 100, km: i * 1.1, tulip, notes }))
    const file = xmlParser.parseFromString(sectionXml({ track, waypoints }).slice(1), 'application/xml')
    return { run: () => deserializeWithSummary('', { parseFromString: () => file }) }
  },
}
export default figure
