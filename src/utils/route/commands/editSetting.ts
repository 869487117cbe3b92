import type { RouteSettings } from '@/model/types'
import type { Command, OpenRoadbook } from './command'
import { mirrorRoadbookSetting, type PreferenceHolder } from './mirrorRoadbookSetting'

/**
 * The undoable edit of one setting of the roadbook. The preference that seeds the next new roadbook
 * follows, also back.
 */
export function editSettingCommand<K extends keyof RouteSettings>(
  key: K,
  edit: (value: RouteSettings[K]) => RouteSettings[K],
): Command {
  let before: RouteSettings[K]
  const write = ({ roadbook }: OpenRoadbook, view: PreferenceHolder, value: RouteSettings[K]) => {
    roadbook.settings = { ...roadbook.settings, [key]: value }
    mirrorRoadbookSetting(view, key, value)
  }
  return {
    execute(state, view) {
      before = state.roadbook.settings[key]
      const value = edit(before)
      if (value !== before) return write(state, view, value)
      // What a roadbook has already may still be new to the preferences.
      mirrorRoadbookSetting(view, key, value)
      return false
    },
    undo: (state, view) => write(state, view, before),
  }
}
