import { TrackColor } from '@/model/types'
import type { Route2, Route3, Tulip2, Tulip3 } from './older'
import { upconvertRoad } from './upconvertRoad'

function upconvertTulip({ track = {}, roads = [], texts, icons, lines }: Tulip2): Tulip3 {
  return {
    track: { roadOut: upconvertRoad(track), roadIn: { typeId: track.typeEnd }, z: track.z },
    roads: roads.map(upconvertRoad),
    texts,
    icons,
    lines,
  }
}

/** Splits the track into a way in and a way out, and gives roads any number of handles. */
export function toVersion3(route: Route2): Route3 {
  return Object.assign(route, {
    version: 3 as const,
    settings: { ...route.settings, showControlPointOrdinals: false, trackColor: TrackColor.black },
    waypoints: route.waypoints.map(({ tulip, ...waypoint }) =>
      tulip ? { ...waypoint, tulip: upconvertTulip(tulip) } : waypoint,
    ),
  })
}
