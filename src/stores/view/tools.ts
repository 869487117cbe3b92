/*
 * Switches the active tool and fills in the pencil's settings. setActiveTool hands the properties
 * pane state.brushOptions itself, not a copy, so the pane and applyPreset work on the same
 * settings.
 */
import type { MutationTree } from '../store'
import type { BrushSettings, ToolMutations, ViewState } from './types'

/** Ground that the pencil paints: sand, a dry river bed, water. */
export const brushPresets = {
  sand: { fill: true, fillColor: '#F7E09A', outlineColor: '#818080', outlineThickness: 3 },
  wadi: { fill: true, fillColor: '#e0e1e1', outlineColor: '#6c6c6c', outlineThickness: 3 },
  river: { fill: true, fillColor: '#a9d3ef', outlineColor: '#c0bfcd', outlineThickness: 3 },
} satisfies Record<string, Partial<BrushSettings>>

/** Room that the pencil's pane needs left of the roadbook. */
const PENCIL_PANE_INSET = { laptop: 770, large: 1070 }

export const toolMutations: MutationTree<ViewState, ToolMutations> = {
  setActiveTool(state, tool) {
    if (tool.name === 'pencil') {
      state.propertyPaneData.obj = state.brushOptions
      // On a laptop layout in a window of 1440 by 900, left is 1440 - 770 = 670, and top is 200px
      // because a quarter of the height, 225, exceeds the limit.
      state.propertyPaneData.css = {
        left: window.innerWidth - PENCIL_PANE_INSET[state.layout],
        top: `${Math.round(Math.min(window.innerHeight / 4, 200))}px`,
      }
    }
    // Any other tool closes the pane, whatever it was showing.
    state.showPropertiesPane = tool.name === 'pencil'
    state.activeTool = tool
  },
  setActiveDragTool: (state, tool) => void (state.activeDragTool = tool),
  applyPreset(state, payload) {
    const preset = payload?.preset ?? ''
    // Checks own keys only, so a missing or unknown name, or an inherited one such as 'toString',
    // changes nothing.
    if (Object.hasOwn(brushPresets, preset))
      Object.assign(state.brushOptions.options, brushPresets[preset as keyof typeof brushPresets])
  },
}
