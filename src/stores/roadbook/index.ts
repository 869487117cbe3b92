/*
 * Puts the roadbook's store module together from its state, one flat table of mutations and three
 * groups of actions. The tables are built once and shared, while each call of the factory makes a
 * state of its own. Commits and dispatches find their handlers by name in these merged tables.
 */
import { shallowReactive } from 'vue'
import type { ProgramStore } from '..'
import type { ActionTree, Module, MutationTree } from '../store'
import { editingActions } from './actions'
import { safetyViewFrame } from './actions/safetyViewFrame'
import { fileActions } from './files'
import { derivedMutations } from './mutations/derived'
import { elevationMutations } from './mutations/elevations'
import { etMarkerMutations } from './mutations/etMarkers'
import { historyMutations } from './mutations/history'
import { keptMutations, keptPageMutations } from './mutations/keptMutations'
import { recordingMutations } from './mutations/recording'
import { routeFieldMutations } from './mutations/routeFields'
import { safetyMutations } from './mutations/safety'
import { selectionMutations } from './mutations/selection'
import { settingMutations } from './mutations/settings'
import { stageMutations } from './mutations/stage'
import { stateMutations } from './mutations/state'
import { waypointFieldMutations } from './mutations/waypointFields'
import { waypointMutations } from './mutations/waypoints'
import { createRoadbookState } from './state'
import { exportSafetyPlanPdf, exportSafetyPlanWeb, publishSafetyPlan } from './safetyPlan/exportPlan'
import { uploadSafetyPlanBundle } from './safetyPlan/uploadPlan'
import type { RoadbookMutations, RoadbookState, SafetyPlanActions } from './types'

/**
 * Later spreads win, so a name used in two tables would silently take the handler of the lower
 * one. The declared type makes a mutation that no table supplies a compile error.
 */
const mutations: MutationTree<RoadbookState, RoadbookMutations> = {
  ...waypointMutations,
  ...etMarkerMutations,
  ...settingMutations,
  ...waypointFieldMutations,
  ...routeFieldMutations,
  ...elevationMutations,
  ...historyMutations,
  ...selectionMutations,
  ...stateMutations,
  ...derivedMutations,
  ...stageMutations,
  ...safetyMutations,
  ...recordingMutations,
  ...keptPageMutations,
  ...keptMutations,
}

const safetyPlanActions: ActionTree<ProgramStore, SafetyPlanActions> = {
  safetyViewFrame,
  exportSafetyPlanPdf,
  publishSafetyPlan,
  exportSafetyPlanWeb,
  uploadSafetyPlanBundle,
}

/**
 * Assigning a field such as needsSave is noticed by watchers, but changing a waypoint inside the
 * route is not. The satisfies check keeps the exact types of the tables for whoever builds the
 * store.
 */
export function createRoadbookModule() {
  // Only the state's own fields are watched: the route in it stays plain data.
  return {
    state: shallowReactive(createRoadbookState()),
    mutations,
    actions: { ...editingActions, ...fileActions, ...safetyPlanActions },
  } satisfies Module
}
