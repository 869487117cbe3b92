import type { Module } from '../store'
import { accountMutations } from './account'
import { viewActions } from './actions'
import { autoTulipMutations } from './autoTulip'
import { geoSafetyMutations } from './geoSafety'
import { mapMutations } from './map'
import { organizerMutations } from './organizer'
import { overlayMutations } from './overlays/overlayMutations'
import { paneMutations } from './panes'
import { preferenceMutations } from './preferences'
import { newViewState } from './state'
import { toolMutations } from './tools'

/** The panes, tools and preferences of a page. */
export const createViewModule = () =>
  ({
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
    },
    actions: viewActions,
  }) satisfies Module
