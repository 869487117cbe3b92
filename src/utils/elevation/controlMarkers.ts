import { isIcon } from '@/model/elements'
import { hasTag } from '@/model/gpxTags'
import type { Waypoint } from '@/model/types'

const KINDS = ['dss', 'ass', 'fuel'] as const

/** A stage start, a stage finish or a refuelling point on the profile. */
export interface ProfileControlMarker {
  waypointIndex: number
  /** The icon's picture, as the roadbook names it. */
  src: string
  kind: (typeof KINDS)[number]
}

export function getControlMarkers(
  waypoints: readonly Waypoint[],
  shown: readonly number[],
): ProfileControlMarker[] {
  return shown.flatMap((waypointIndex) => {
    const waypoint = waypoints[waypointIndex]
    for (const { src, gpx_tags } of waypoint ? iconsOf(waypoint) : []) {
      const tags = gpx_tags?.split(',') ?? []
      const kind = KINDS.find((name) => hasTag(tags, name))
      if (src && kind) return [{ waypointIndex, src, kind }]
    }
    return []
  })
}

function iconsOf({ waypointIcon, notes, tulip }: Waypoint) {
  return [
    ...(waypointIcon ? [waypointIcon] : []),
    ...(notes?.elements.filter(isIcon) ?? []),
    ...(tulip?.elements.filter(isIcon) ?? []),
  ]
}
