import type { ProgramStore } from '@/stores'
import { arrangeNotes, makeWay } from '@/utils/drawing/edits/arrangeNotes'
import { withWayToNext } from '@/utils/drawing/edits/dropControl'
import { keepPlaces } from '@/utils/drawing/notesLayout/notesPlaces'
import { neighbourEntry } from '@/utils/route/neighbourEntry'
import { sceneOf } from './scene'

/**
 * Makes an edit of a row. Where that opens a section, the time control on the row before tells the way to it, as it
 * does when it is the one that is dropped last.
 */
export function editThatMayOpenSection(store: ProgramStore, uuid: string, edit: () => void): void {
  const { roadbook: state, view } = store.state
  const rowBefore = () => {
    const { waypoints } = state.roadbook
    return waypoints[neighbourEntry(waypoints, state.revisions.indexOf(uuid), -1)]
  }
  const wasOpen = rowBefore()?.t_next_has_header
  edit()
  const before = rowBefore()
  if (wasOpen || !before?.t_next_has_header) return
  const scene = sceneOf(state.roadbook, before, 'notes')
  const told = withWayToNext(before, scene)
  if (told === before) return
  const isAssisted = view.layoutAssistant && !keepPlaces(before.notes.elements)
  const text = told.notes.elements.at(-1)!.eId
  store.commit('updateWaypoint', isAssisted ? arrangeNotes(told, scene) : makeWay(told, text, scene))
}
