import { computed, onScopeDispose, ref, watch, type ComputedRef, type Ref } from 'vue'
import { lookUpElevation } from '@/stores/roadbook/groundElevation'
import { extractMaxSpeed } from '@/utils/directions/directionsRoute'
import { keyOfLeg, type Leg } from '@/services/directions/directionsService'
import { lngLatOf } from '@/utils/map/place'
import type { MapContext } from '../context'
import { directionsMemo, findWay, legFrom } from '../directions'

/** Whoever steps through the roadbook asks for nothing on the way. */
const PAUSE_MS = 300

/** The ground where the selected entry of the roadbook lies. */
export interface SelectedGround {
  /** In metres; null while it is not known. */
  elevation: ComputedRef<number | null>
  /** In km/h, on the leg that begins there, or on the last one; 0 for none. */
  speedLimit: Ref<number>
}

export function selectedGround(context: MapContext): SelectedGround {
  const { roadbook: state, view } = context.store.state
  const selected = computed(() => {
    void state.revisions.waypoints
    const waypoint = state.roadbook.waypoints[state.selectedWptId]
    return waypoint?.show ? waypoint : undefined
  })
  const speedLimit = ref(0)

  function legOfSelected(): Leg | undefined {
    const { waypoints } = state.roadbook
    const isLast = state.selectedWptId === waypoints.length - 1
    const [from, to] = waypoints.slice(state.selectedWptId - (isLast ? 1 : 0))
    return from && to && legFrom(from, lngLatOf(to))
  }

  async function getSpeedLimit(): Promise<void> {
    const { value: asked } = selected
    const leg = legOfSelected()
    if (!leg) return
    const known = directionsMemo(context).get(keyOfLeg(leg))
    const way = known ?? (await findWay(context, { ...leg, bearing: undefined }).catch(() => null))
    // Another waypoint may have been selected while the answer was on its way.
    if (selected.value?.t_uuid === asked?.t_uuid) speedLimit.value = extractMaxSpeed(way)
  }

  let timer: number | undefined
  watch(
    () => {
      const { value: waypoint } = selected
      return waypoint && `${waypoint.lon},${waypoint.lat},${view.showSpeedLimit},${view.showElevation}`
    },
    (place) => {
      clearTimeout(timer)
      speedLimit.value = 0
      if (place === undefined) return
      timer = window.setTimeout(() => {
        const { value: waypoint } = selected
        if (view.showSpeedLimit) void getSpeedLimit()
        if (view.showElevation && waypoint?.ele === null) void lookUpElevation(context.store, waypoint.t_uuid)
      }, PAUSE_MS)
    },
    { immediate: true },
  )
  onScopeDispose(() => clearTimeout(timer))
  return { speedLimit, elevation: computed(() => selected.value?.ele ?? null) }
}
