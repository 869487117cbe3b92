import type { GeoSafetyItem } from '@/model/safety/types'
import type { TrackPosition } from '@/utils/route/trackDistance/trackData'
import { openAreaPoints, spectatorAreaName } from '../checklist'
import { polygonOffsetFromTrack } from '../geometry'
import { areaMarshalCount, isSpectatorArea, spectatorAreaLines } from '../spectatorAreas'
import type { SpectatorAreaBlock } from './types'

/**
 * What the page says about each spectator area among the items, and what its organiser has still to state.
 * Marshals are counted among all items of the roadbook.
 */
export function spectatorAreaBlocks(
  items: readonly GeoSafetyItem[],
  track: readonly TrackPosition[],
  all: readonly GeoSafetyItem[],
): SpectatorAreaBlock[] {
  return items.filter(isSpectatorArea).map((area) => {
    const marshals = areaMarshalCount(area, all)
    const fromRoadM = polygonOffsetFromTrack(area, track)?.metres
    const outstanding = openAreaPoints(area, all).map(({ label }) => label)
    return {
      eId: area.eId,
      name: spectatorAreaName(area),
      lines: [
        ...spectatorAreaLines(area.spectatorArea, { fromRoadM, marshals }),
        ...(outstanding.length ? [`Outstanding: ${outstanding.join(', ')}`] : []),
      ],
    }
  })
}
