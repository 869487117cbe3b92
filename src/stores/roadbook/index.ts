import { shallowReactive } from 'vue'
import type { Module, MutationTree } from '../store'
import { editingActions } from './actions'
import { fileActions } from './files'
import { derivedMutations } from './mutations/derived'
import { directMutations } from './mutations/direct'
import { etMarkerMutations } from './mutations/etMarkers'
import { recordingMutations } from './mutations/recording'
import { safetyMutations } from './mutations/safety'
import { selectionMutations } from './mutations/selection'
import { settingMutations } from './mutations/settings'
import { stageMutations } from './mutations/stage'
import { stateMutations } from './mutations/state'
import { waypointMutations } from './mutations/waypoints'
import { createRoadbookState } from './state'
import type { RoadbookMutations, RoadbookState } from './types'

const mutations: MutationTree<RoadbookState, RoadbookMutations> = {
  ...waypointMutations,
  ...etMarkerMutations,
  ...settingMutations,
  ...directMutations,
  ...selectionMutations,
  ...stateMutations,
  ...derivedMutations,
  ...stageMutations,
  ...safetyMutations,
  ...recordingMutations,
}

export function createRoadbookModule() {
  // Only the state's own fields are watched: the route in it stays plain data.
  return {
    state: shallowReactive(createRoadbookState()),
    mutations,
    actions: { ...editingActions, ...fileActions },
  } satisfies Module
}
