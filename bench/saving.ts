import { serialize } from '@/serializers/json/serialize'
import type { RatioFigure } from './shared/figure'
import { largeRoute } from './shared/largeRoute'

const figure: RatioFigure = {
  name: 'writing the file’s text for the first time / JSON.stringify',
  limit: 1.3,
  prepare() {
    const route = largeRoute()
    // Fresh records, on both sides: texts kept from an earlier save must not help.
    const copy = () => ({ ...route, waypoints: route.waypoints.map((point) => ({ ...point })) })
    return {
      bare: () => JSON.stringify(copy(), null, 2),
      ours: () => serialize(copy()),
    }
  },
}
export default figure
