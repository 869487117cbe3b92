import type { Route } from '@/model/types'

type Waypoints = Pick<Route, 'waypoints'>

/**
 * The waypoints that a post's page takes in once its area is set: those inside the square, with what
 * they have taken in themselves.
 */
export function areaMembers({ waypoints }: Waypoints, post: number, inside: readonly number[]): number[] {
  const taken = inside.filter((index) => index !== post && waypoints[index]?.show && waypoints[index].t_uuid)
  const covers = new Set(taken.flatMap((index) => waypoints[index]!.safetyData?.covers ?? []))
  const members = new Set(taken)
  if (covers.size)
    waypoints.forEach(({ t_uuid }, index) => {
      if (index !== post && covers.has(t_uuid)) members.add(index)
    })
  return [...members].sort((a, b) => a - b)
}

/** What the other posts still cover when these waypoints go to a new one: the latest area wins. */
export function releaseCovers(
  { waypoints }: Waypoints,
  post: number,
  members: readonly number[],
): { index: number; covers: string[] }[] {
  const moving = new Set(members.map((index) => waypoints[index]!.t_uuid))
  return waypoints.flatMap(({ t_uuid, safetyData }, index) => {
    const before = safetyData?.covers ?? []
    // A member has no page any more, so nothing may come back to it with the undo of a deletion either.
    const covers = moving.has(t_uuid) ? [] : before.filter((uuid) => !moving.has(uuid))
    return index !== post && covers.length < before.length ? [{ index, covers }] : []
  })
}
