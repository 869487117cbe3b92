/*
 * Compares the tracing of road centrelines in a picture without any background with one pass over
 * its pixels. The pass sets the scale, so the limit of 60 grows with the picture's size.
 */
import { detectorParams } from '@/utils/autoTulip/tracing/detectorParams'
import { readRoadMask } from '@/utils/autoTulip/tracing/roadPixels'
import { buildTraceContext, traceRoadCenterlines } from '@/utils/autoTulip/tracing/traceRoads'
import { drawCrossing, WHITE } from '../test/fixtures/drawnCrossing'
import type { RatioFigure } from './shared/figure'

const figure: RatioFigure = {
  name: 'roads of a picture that is all road / one look at its pixels',
  limit: 60,
  prepare() {
    const picture = drawCrossing(WHITE, [])
    const params = detectorParams()
    return {
      bare() {
        let bright = 0
        // Four bytes a pixel, so i += 4 looks at the first channel of each only.
        for (let i = 0; i < picture.data.length; i += 4) if (picture.data[i]! > 240) bright++
        return bright
      },
      ours() {
        // Mask and context are built anew in each run, so they count in the time as well as the
        // tracing.
        const context = buildTraceContext(readRoadMask(picture, params)!, params)!
        return traceRoadCenterlines(context, 0, 90)
      },
    }
  },
}
export default figure
