import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import { identityOf } from '@/stores/roadbook/changeWaypoint'
import { lookUpElevation } from '@/stores/roadbook/groundElevation'
import { completeElevations } from '@/stores/roadbook/missingElevations'

/** Finds the heights that are about to be shown or exported: of a single waypoint, or all that the route lacks. */
export function answerElevationRequests(store: ProgramStore): void {
  const { roadbook } = store.state
  emitter.on('updateElevation', (name) => void lookUpElevation(store, identityOf(roadbook, name)))
  emitter.on('fetchElevationForDrop', ({ t_uuid, wpId, resolve }) =>
    lookUpElevation(store, identityOf(roadbook, t_uuid ?? wpId)).then(
      (elevation) => resolve(elevation ?? undefined),
      () => resolve(),
    ),
  )
  emitter.on('elevation:ensure-data', (done) =>
    completeElevations(store).then(
      () => done(true),
      (error: unknown) => {
        console.error('[elevation] cannot be completed:', error)
        done(false)
      },
    ),
  )
}
