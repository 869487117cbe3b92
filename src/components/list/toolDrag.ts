import { useStore } from '@/stores/useStore'
import type { DragTool } from '@/stores/view/types'

/** One transparent pixel: the drawing under the pointer shows what it would get. */
const nothing = new Image()
nothing.src = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

/** Tools that can be dragged into a drawing. */
export function useToolDrag() {
  const store = useStore()
  return {
    startDrag({ dataTransfer }: DragEvent, tool: DragTool): void {
      store.commit('setActiveDragTool', tool)
      if (!dataTransfer) return
      dataTransfer.setData('tool', tool.name ?? '')
      dataTransfer.effectAllowed = dataTransfer.dropEffect = 'move'
      dataTransfer.setDragImage(nothing, 0, 0)
    },
    endDrag: () => store.commit('setActiveDragTool', ''),
  }
}
