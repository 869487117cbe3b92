/*
 * Compares the program's reading of a roadbook's text with a bare JSON.parse of the same text, of
 * which it may take 1.5 times the time.
 */
import { deserialize } from '@/serializers/json/deserialize'
import { serialize } from '@/serializers/json/serialize'
import { catalogue } from '@/model/icons/catalogue'
import { makeRoute } from '../test/fixtures/makeRoute'
import type { RatioFigure } from './shared/figure'

const figure: RatioFigure = {
  name: 'reading a file’s text / JSON.parse',
  limit: 1.5,
  prepare() {
    // Written once by the matching serializer, so both sides read identical text.
    const text = serialize(makeRoute({ points: 50_000, waypoints: 500 }))
    return {
      bare: () => JSON.parse(text),
      ours: () => deserialize(text, catalogue),
    }
  },
}
export default figure
