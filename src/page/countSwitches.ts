import type { ProgramStore } from '@/stores'
import { reportFeature, reportMapLayer } from '@/services/usage/analytics'

/** The menu's switches of map layers, by the view's flag, as they are counted. */
const TRACKED_TOGGLES = [
  ['showDigitalRoads', 'digital_roads'],
  ['showElevation', 'elevation_shading'],
  ['showSpeedLimit', 'speed_limits'],
  ['showRestrictedZones', 'restricted_zones'],
  ['showOnMapTrackColor', 'track_colors'],
] as const

/** Counts what a mutation asked for by the menu has switched on or off. */
export function countSwitches({ state }: ProgramStore, change: () => void): void {
  const { view, roadbook } = state
  const validates = () => view.gpsRecorderOpen && view.gpsRecorderMode === 'validate'
  const before = { ...view, validates: validates() }
  change()
  const format = roadbook.roadbook.current_style
  for (const [flag, layer] of TRACKED_TOGGLES)
    if (view[flag] !== before[flag]) reportMapLayer(layer, view[flag] ? 'on' : 'off')
  if (view.autoTulipVectorOnly && !before.autoTulipVectorOnly) reportFeature('auto_tulip', format)
  if (validates() && !before.validates) reportFeature('gps_validator', format)
}
