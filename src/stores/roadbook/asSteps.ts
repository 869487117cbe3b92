import type { MutationTree } from '@/stores/store'
import { editRouteCommand } from '@/utils/route/commands/editRoute'
import type { RoadbookState } from './types'

/** All that such a mutation can write: an undo gives back nothing else. */
export type EditedRoute = Pick<RoadbookState, 'roadbook'>

/** Makes what a mutation writes into the route a step of the history. */
export function writeAsStep(state: RoadbookState, write: (edited: EditedRoute) => void): void {
  state.commandHistory.executeCommand(editRouteCommand((roadbook) => write({ roadbook })))
}

/** The same for a whole table. These mutations need no command of their own. */
export function asSteps<M extends { [K in keyof M]: (...args: never[]) => unknown }>(
  mutations: MutationTree<EditedRoute, M>,
): MutationTree<RoadbookState, M> {
  const steps: Partial<MutationTree<RoadbookState, M>> = {}
  for (const name in mutations)
    steps[name] = (state, ...args) => writeAsStep(state, (edited) => mutations[name](edited, ...args))
  return steps as MutationTree<RoadbookState, M>
}
