/*
 * Builds the view module from the mutations of its parts, the view's actions and the state that
 * newViewState gives. The parts are spread into one object, so for a name that occurs twice the
 * later entry wins. The last two entries rely on that order: they replace the plain versions and
 * pass them a waypoint's identity.
 */
import { identityOf, type WaypointReference } from '../roadbook/changeWaypoint'
import type { RoadbookState } from '../roadbook/types'
import type { Module, MutationTree } from '../store'
import { accountMutations } from './account'
import { viewActions } from './actions'
import { autoTulipMutations } from './autoTulip'
import { geoSafetyMutations } from './geoSafety'
import { keptMutations } from './keptMutations'
import { mapMutations } from './map'
import { organizerMutations } from './organizer'
import { overlayMutations } from './overlays/overlayMutations'
import { paneMutations } from './panes'
import { preferenceMutations } from './preferences'
import { newViewState } from './state'
import { toolMutations } from './tools'
import type { ViewMutations, ViewState } from './types'

/** The panes, tools and preferences of a page. */
export function createViewModule(roadbook: Pick<RoadbookState, 'roadbook'>) {
  /** A pane stays open while the route is edited. */
  const identified = <T extends WaypointReference>({ waypointId, ...data }: T) => ({
    ...data,
    t_uuid: identityOf(roadbook, data.t_uuid ?? waypointId),
  })
  // These mutations receive the view's state alone, so the roadbook's state has to come in through
  // the function's parameter.
  return {
    state: newViewState(),
    mutations: {
      ...paneMutations,
      ...organizerMutations,
      ...preferenceMutations,
      ...accountMutations,
      ...mapMutations,
      ...overlayMutations,
      ...autoTulipMutations,
      ...toolMutations,
      ...geoSafetyMutations,
      ...keptMutations,
      // Must stay below the spreads. A given t_uuid goes before waypointId, which is dropped: {
      // waypointId: 7 } arrives as { t_uuid: identityOf(roadbook, 7) }.
      showPropertiesPane: (state, data) => paneMutations.showPropertiesPane(state, identified(data)),
      openCrewArrivalModal: (state, data) => keptMutations.openCrewArrivalModal(state, identified(data)),
    } satisfies MutationTree<ViewState, ViewMutations>,
    actions: viewActions,
  } satisfies Module
}
