/*
 * Changes the header, images and settings of the roadbook by commands. Each mutation builds a
 * command from its payload and has the history execute it; none writes to the roadbook itself.
 * Those for units and coordinate format first compare the payload with the value in force.
 */
import type { MutationTree } from '@/stores/store'
import { editRoadbookHeaderCommand } from '@/utils/route/commands/editRoadbookHeader'
import {
  setHeaderImageCommand,
  setHundredthsStyleCommand,
  setQRCodeImageCommand,
  setTrackColorCommand,
  toggleCoordFormatCommand,
} from '@/utils/route/commands/settings'
import { toggleRoadbookSettingCommand } from '@/utils/route/commands/toggleRoadbookSetting'
import { toggleRoadbookUnitsCommand } from '@/utils/route/commands/toggleRoadbookUnits'
import type { RoadbookState, SettingMutations } from '../types'

export const settingMutations: MutationTree<RoadbookState, SettingMutations> = {
  editRoadbookHeader: ({ commandHistory }, { property, text }) =>
    commandHistory.executeCommand(editRoadbookHeaderCommand(property, text)),
  setTrackColor: ({ commandHistory }, color) => commandHistory.executeCommand(setTrackColorCommand(color)),
  setHundredthsStyle: ({ commandHistory }, style) =>
    commandHistory.executeCommand(setHundredthsStyleCommand(style)),
  toggleRoadbookUnits({ commandHistory, roadbook }, units) {
    // The units are named, not flipped: choosing metric while metric is in force runs no command
    // and so adds no step.
    if (roadbook.settings.units !== units) commandHistory.executeCommand(toggleRoadbookUnitsCommand(units))
  },
  toggleCoordFormat({ commandHistory, roadbook }, format) {
    // As with the units, the format already in force runs no command.
    if (roadbook.settings.coordFormat !== format)
      commandHistory.executeCommand(toggleCoordFormatCommand(format))
  },
  // Gets just the setting's name, with no value to compare, so every call executes a command.
  toggleRoadbookSetting: ({ commandHistory }, setting) =>
    commandHistory.executeCommand(toggleRoadbookSettingCommand(setting)),
  setHeaderImage: ({ commandHistory }, image) => commandHistory.executeCommand(setHeaderImageCommand(image)),
  setQRCodeImage: ({ commandHistory }, image) => commandHistory.executeCommand(setQRCodeImageCommand(image)),
}
