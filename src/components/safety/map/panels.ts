import { ref, watch, type Ref, type ShallowRef } from 'vue'
import type { MapContext } from '@/components/map/context'
import { useLayer } from '@/components/shell/layers'
import { emitter } from '@/emitter'
import type { PlannerPopup } from './popup'

export type PlannerPanel = 'notes' | 'marshals' | 'attention' | 'filter'

export interface PlannerPanels {
  /** What a button of the planner has opened: one at a time, until Escape. */
  panel: Ref<PlannerPanel | undefined>
  togglePanel(which: PlannerPanel): void
}

export function plannerPanels(
  { store }: MapContext,
  popup: ShallowRef<PlannerPopup | undefined>,
  postId: () => string | undefined,
): PlannerPanels {
  const { view, roadbook } = store.state
  const panel: PlannerPanels['panel'] = ref()
  const close = () => (panel.value = undefined)
  useLayer(
    {
      escape() {
        emitter.emit('store-typing')
        close()
      },
    },
    () => panel.value !== undefined,
  )
  watch([popup, () => view.geoSafetyModeActive, () => roadbook.roadbook], close)
  // Those of the header belong to its post.
  watch(postId, () => (panel.value === 'notes' || panel.value === 'marshals') && close())
  // The menu opens the filter as well.
  watch(panel, (now) => store.commit('setGeoSafetyLayerPanelOpen', now === 'filter'))
  watch(
    () => view.geoSafetyLayerPanelOpen,
    (isOpen) => {
      if (isOpen) panel.value = 'filter'
      else if (panel.value === 'filter') close()
    },
  )
  return { panel, togglePanel: (which) => void (panel.value = panel.value === which ? undefined : which) }
}
