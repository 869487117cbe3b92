import type { Format, Route, Units, Waypoint } from '@/model/types'
import { speedIn, withSpeeds } from '@/utils/route/authorSpeeds'
import { applyFormatChange, formatOf } from '@/utils/route/formatChange/formatChange'
import { untangleNotes } from '@/utils/route/formatChange/untangleNotes'
import type { ProgramStore } from '..'
import { addOwnIconHeights } from './files/ownIconHeights'
import { askForPictures } from '../webPictures'

/** Waypoints with what they need of the roadbook that they come from. */
export interface ForeignWaypoints extends Pick<Route, 'waypoints' | 'iconAssets'> {
  current_style?: Format
  /** The unit of their speeds. */
  units?: Units
}

/**
 * Waypoints of another roadbook for the open one: they are driven as fast as there, their drawings fit its cells,
 * and their pictures come along.
 */
export async function takeIn(store: ProgramStore, from: ForeignWaypoints): Promise<Waypoint[]> {
  await addOwnIconHeights(from)
  void askForPictures(from.waypoints)
  const { roadbook } = store.state.roadbook
  const format = formatOf(roadbook)
  const { settings } = roadbook
  const { current_style = format, units = settings.units, iconAssets = {} } = from
  const waypoints =
    units === settings.units
      ? from.waypoints
      : from.waypoints.map((waypoint) => withSpeeds(waypoint, speedIn(settings.units)))
  const drawings = { ...roadbook, current_style, waypoints }
  applyFormatChange(drawings, format)
  for (const [hash, src] of Object.entries(iconAssets)) store.commit('addIconAsset', { hash, src })
  return untangleNotes({ ...drawings, current_style: format }, { current_style, waypoints })
}
