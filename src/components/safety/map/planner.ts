import { ref, shallowRef, watch, type Ref, type ShallowRef } from 'vue'
import { useMapContext, type MapContext } from '@/components/map/context'
import { organizerSuite } from '@/configs/organizerSuite'
import { followPlanExports } from '../export/planExports'
import { dragItems } from './dragging'
import { mapCapture, type MapCapture } from './frames/capture'
import { followFrameProof } from './frames/proveFrame'
import { printFrames, type PrintFrames } from './frames/printFrames'
import { followPlannerEvents } from './plannerEvents'
import { takeDroppedIcons } from './drops'
import { drawItems } from './items'
import { plannerPanels, type PlannerPanels } from './panels'
import { planFacts, type PlanFacts } from './planFacts'
import type { PlannerPopup } from './popup'
import { safetyTools, type SafetyTools } from './tools'

/** The safety plan on one map: what its panels work with. */
export interface SafetyPlanner extends SafetyTools, PlanFacts, PlannerPanels {
  popup: ShallowRef<PlannerPopup | undefined>
  frames: PrintFrames
  pictures: MapCapture
  /** On for a moment after a post's area was stored. */
  hasJustStored: Ref<boolean>
  /** The map has no room for a form beside what it shows. */
  isNarrow: Ref<boolean>
}

const NARROW_PX = 900

const planners = new WeakMap<MapContext, SafetyPlanner>()

export function safetyPlanner(context: MapContext): void {
  if (!organizerSuite) return
  const popup: SafetyPlanner['popup'] = shallowRef()
  const items = drawItems(context)
  const tools = safetyTools(context, items, (shown) => (popup.value = shown))
  dragItems(context, items, tools)
  takeDroppedIcons(context, tools)
  const facts = planFacts(context.store)
  const frames = printFrames(context)
  const panels = plannerPanels(context, popup, () => facts.post.value?.t_uuid)
  const hasJustStored = followPlannerEvents(context, frames, tools, facts)
  const pictures = mapCapture(context, frames)
  followFrameProof(context, frames)
  followPlanExports(context, pictures)
  const { view, roadbook } = context.store.state
  // Whoever closes the planner or opens another roadbook ends all that was half done.
  watch(
    () => view.geoSafetyModeActive && roadbook.roadbook,
    (_, wasOpen) => {
      if (!wasOpen) return
      context.store.commit('setGeoSafetyDrawingMode', 'none')
      popup.value = undefined
    },
  )
  const isNarrow = ref(false)
  const measure = () => (isNarrow.value = context.map.getCanvas().clientWidth < NARROW_PX)
  measure()
  context.map.on('resize', measure)
  planners.set(context, { popup, frames, pictures, hasJustStored, isNarrow, ...tools, ...facts, ...panels })
}

/** The planner of the map above which a panel stands. */
export function usePlanner(): SafetyPlanner {
  const planner = planners.get(useMapContext())
  if (!planner) throw new Error('The map has no safety planner')
  return planner
}
