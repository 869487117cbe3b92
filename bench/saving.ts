import { serialize } from '@/serializers/native/serialize'
import type { RatioFigure } from './shared/figure'
import { largeRoute } from './shared/largeRoute'

const figure: RatioFigure = {
  name: 'writing the file’s text for the first time / JSON.stringify',
  limit: 1.3,
  prepare() {
    const route = largeRoute()
    return {
      bare: () => JSON.stringify(route, null, 2),
      // Fresh records: texts kept from an earlier save must not help.
      ours: () => serialize({ ...route, waypoints: route.waypoints.map((point) => ({ ...point })) }),
    }
  },
}
export default figure
