import type { GeoSafetyItem } from '@/model/safety/types'
import { SPECTATOR_AREA_REQUIRED, zoneKindSpec } from '@/model/safety/vocabularies'
import type { TrackPosition } from '@/utils/route/trackDistance/trackData'
import { polygonOffsetFromTrack } from '../geometry'
import {
  areaMarshalCount,
  areaMarshalCountIsTyped,
  isSpectatorArea,
  missingSpectatorAreaFields,
  spectatorAreaLines,
} from '../spectatorAreas'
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
    const missing = missingSpectatorAreaFields(area)
    const outstanding = [
      ...(!areaMarshalCountIsTyped(area) && marshals === 0 ? ['no marshals inside'] : []),
      ...SPECTATOR_AREA_REQUIRED.filter(({ key }) => missing.includes(key)).map(({ label }) => label),
    ]
    const kind = zoneKindSpec(area.kind).name
    const tag = area.name?.trim()
    return {
      eId: area.eId,
      name: tag ? `${kind} – ${tag}` : kind,
      lines: [
        ...spectatorAreaLines(area.spectatorArea, { fromRoadM, marshals }),
        ...(outstanding.length ? [`Outstanding: ${outstanding.join(', ')}`] : []),
      ],
    }
  })
}
