import { itemsOf } from '@/model/safety/items'
import type { GeoSafetyItem, WaypointSafetyData } from '@/model/safety/types'
import { MARSHAL_ICON_IDS } from '@/model/safety/vocabularies'
import { stageNumberOf } from '@/model/sections'
import type { Route, Waypoint } from '@/model/types'
import { isValidFrame } from './frames'
import { postIndexOf, type PostIndex } from './postIndex'

/** A waypoint that has a page of its own in the safety plan. */
export interface SafetyPost {
  /** Position in the route. */
  index: number
  /** As typed, else its number among the roadbook's entries. */
  number: string
  waypoint: Waypoint
  /** Its own items, then those of the waypoints that its page takes in. */
  items: GeoSafetyItem[]
  coveredIndices: number[]
}

export const isFilled = (value: unknown): boolean => value != null && String(value).trim() !== ''

/** Whether the organiser has stated enough for a page. Signal, data and number alone are not. */
function hasSafetyRecord(record: WaypointSafetyData = {}): boolean {
  const { approachSpeed, spectatorsExpected, radioType, notes, postName } = record
  return (
    [approachSpeed, spectatorsExpected, radioType, notes, postName].some(isFilled) ||
    Number(record.predictedMarshals) > 0 ||
    isValidFrame(record.printFrame)
  )
}

/** Positions of the waypoints that the post's page takes in, in route order. */
function coveredOf(waypoint: Waypoint, { positionOf }: PostIndex): number[] {
  const indices = (waypoint.safetyData?.covers ?? []).flatMap((uuid) => positionOf.get(uuid) ?? [])
  return [...new Set(indices)].sort((a, b) => a - b)
}

export const coveredIndicesOf = (waypoints: readonly Waypoint[], waypoint: Waypoint): number[] =>
  coveredOf(waypoint, postIndexOf(waypoints))

type Waypoints = Pick<Route, 'waypoints'>

/** The posts that print, in route order. */
export const collectSafetyWaypoints = ({ waypoints }: Waypoints) => postsAmong(waypoints, true)

/** What has been planned for points of the track that are no entries of the roadbook. */
export const unprintedPosts = ({ waypoints }: Waypoints) => postsAmong(waypoints, false)

function postsAmong(waypoints: readonly Waypoint[], areShown: boolean): SafetyPost[] {
  const known = postIndexOf(waypoints)
  const posts: SafetyPost[] = []
  waypoints.forEach((waypoint, index) => {
    const { show, lat, lon, t_uuid, safetyData } = waypoint
    // Most points of a route have neither.
    if (show !== areShown || (!safetyData && !waypoint.geoSafetyItems)) return
    if (!Number.isFinite(lat) || !Number.isFinite(lon) || known.coverOf.has(t_uuid)) return
    const coveredIndices = coveredOf(waypoint, known)
    const items = [waypoint, ...coveredIndices.map((covered) => waypoints[covered])].flatMap(itemsOf)
    if (items.length || hasSafetyRecord(safetyData))
      posts.push({ index, number: numberOf(waypoint, index, known), waypoint, items, coveredIndices })
  })
  return posts
}

/** Position of the post whose page takes the waypoint in; -1 when it stands for itself. */
export function coveredBy(waypoints: readonly Waypoint[], index: number): number {
  return postIndexOf(waypoints).coverOf.get(waypoints[index]?.t_uuid ?? '') ?? -1
}

function numberOf(waypoint: Waypoint | undefined, index: number, { ordinals }: PostIndex): string {
  const typed = waypoint?.safetyData?.postNumber
  return String(isFilled(typed) ? typed : (ordinals[index] ?? 0))
}

export const postNumberFor = (waypoints: readonly Waypoint[], index: number): string =>
  numberOf(waypoints[index], index, postIndexOf(waypoints))

/** "SS2": as typed, else of a stage that begins on the post's page, else the one under way. */
export function stageTextFor(waypoints: readonly Waypoint[], index: number): string {
  const post = waypoints[index]
  if (!post) return ''
  const typed = post.safetyData?.stageCustomText
  if (isFilled(typed)) return String(typed).trim()
  const known = postIndexOf(waypoints)
  const begun = coveredOf(post, known)
    .map((covered) => waypoints[covered]!)
    .map(({ show, sectionHeader }) => (show ? stageNumberOf(sectionHeader) : ''))
    .find(Boolean)
  const number = begun ?? known.stages[index]
  return number ? `SS${number}` : ''
}

/** Typed, else counted. */
export function effectiveMarshals(
  record: WaypointSafetyData | undefined,
  items: readonly GeoSafetyItem[],
): number {
  const typed = Number(record?.predictedMarshals)
  if (Number.isFinite(typed) && typed > 0) return typed
  return items.filter((item) => item.type === 'icon' && MARSHAL_ICON_IDS.has(item.iconId)).length
}
