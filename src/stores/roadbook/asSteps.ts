import type { Route } from '@/model/types'
import { editRouteCommand } from '@/utils/route/commands/editRoute'
import type { RoadbookState } from './types'

type Mutation = (state: RoadbookState, ...args: never[]) => void

/** Makes what a mutation writes into the route a step of the history. */
export function writeAsStep(state: RoadbookState, write: (edited: RoadbookState) => void): void {
  const edit = (roadbook: Route) => write({ ...state, roadbook })
  state.commandHistory.executeCommand(editRouteCommand(edit))
}

/** The same for a whole table. These mutations need no command of their own. */
export const asSteps = <M extends Record<keyof M, Mutation>>(mutations: M): M =>
  Object.fromEntries(
    Object.entries<Mutation>(mutations).map(([name, mutate]) => [
      name,
      (state: RoadbookState, ...args: never[]) => writeAsStep(state, (edited) => mutate(edited, ...args)),
    ]),
  ) as M
