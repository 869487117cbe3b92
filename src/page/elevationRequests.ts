import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import { lookUpElevation } from '@/stores/roadbook/groundElevation'

/** Finds the height of a single waypoint for the rows and drawings that are about to show it. */
export function answerElevationRequests(store: ProgramStore): void {
  emitter.on('updateElevation', (t_uuid) => void lookUpElevation(store, t_uuid))
  emitter.on('fetchElevationForDrop', ({ t_uuid, resolve }) =>
    lookUpElevation(store, t_uuid).then(
      (elevation) => resolve(elevation ?? undefined),
      () => resolve(),
    ),
  )
}
