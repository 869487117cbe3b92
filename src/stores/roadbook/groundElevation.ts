import { hasTerrain } from '@/configs/terrainServer'
import { getElevation } from '@/services/elevation/heights'
import type { ProgramStore } from '@/stores'

/** Gives a waypoint the height of the ground where it lies. Null where that cannot be found, which is no 0 m. */
export async function lookUpElevation(store: ProgramStore, t_uuid: string): Promise<number | null> {
  const { roadbook: state } = store.state
  const find = () => state.roadbook.waypoints[state.revisions.indexOf(t_uuid)]
  const asked = find()
  if (!hasTerrain()) return asked?.ele ?? null
  const ele = asked ? await getElevation(Number(asked.lon), Number(asked.lat)) : null
  const now = find()
  // Who has moved it since asks for themselves.
  if (now && now.lat === asked?.lat && now.lon === asked.lon)
    store.commit('updateWaypointElevation', { wpId: now.waypointid, ele })
  return ele
}
