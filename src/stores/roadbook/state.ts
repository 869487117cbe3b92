/*
 * Builds the starting values of the roadbook state, with new arrays, a new route and a new history
 * at each call, so that two roadbooks share none of them. The route and its history are marked
 * raw, which keeps Vue from wrapping them in reactive proxies.
 */
import { markRaw } from 'vue'
import { getEmptyRoute } from '@/model/emptyRoute'
import { FIRST_IMPORT_OPTIONS } from '@/types/importPrefs'
import { CommandHistory } from '@/utils/route/commands/commandHistory'
import { preferredSettings, type RoadbookPreferences } from '@/utils/route/commands/mirrorRoadbookSetting'
import { RouteRevisions } from '../revisions'
import type { RoadbookState } from './types'

/** What belongs to one open roadbook; the revisions go on for the life of the page. */
type OpenState = Omit<RoadbookState, 'revisions'>

/** A new, empty roadbook as the user prefers them. */
export function getNewState(view: RoadbookPreferences): OpenState {
  return {
    roadbook: markRaw(getEmptyRoute(undefined, undefined, view.preferredFormat, preferredSettings(view))),
    commandHistory: markRaw(new CommandHistory()),
    saving: false,
    revisionInSave: undefined,
    needsSave: false,
    isUndoing: false,
    fuelrange: 0,
    filepath: '',
    selectedWptId: -1,
    multiSelectEnd: -1,
    selectedWptUuid: '-1',
    boundingBoxSelection: [],
    contextMenuData: [],
    contextMenuPosition: { x: 0, y: 0 },
    importPrefs: {
      style: view.preferredFormat ?? 'cross_country',
      ...FIRST_IMPORT_OPTIONS,
    },
  }
}

export function createRoadbookState(): RoadbookState {
  // The revisions are added here and not in `getNewState`, so a new open state can replace the old
  // one without replacing the object that views depend on.
  return {
    ...getNewState({ defaultUnits: 'metric', preferredFormat: 'cross_country' }),
    revisions: new RouteRevisions(),
  }
}
