/*
 * Carries an icon from the planner's strip to the map by the browser's drag and drop. `dragText`
 * writes what the drag holds, `droppedIconId` reads it back, and the drop handler turns the
 * pointer's position into a place for `placeIcon`.
 */
import { onScopeDispose } from 'vue'
import type { MapContext } from '@/components/map/context'
import { placeAt } from '@/components/map/ground'
import type { SafetyTools } from './tools'

/** What a drag of the planner's strip carries. */
interface SafetyDrag {
  type: 'safety-icon'
  iconId: string
}

export const dragText = (iconId: string): string =>
  JSON.stringify({ type: 'safety-icon', iconId } satisfies SafetyDrag)

export function droppedIconId(data: Pick<DataTransfer, 'getData'>): string | undefined {
  try {
    // Any text can be dropped here: what is not JSON throws, and the word `null` parses to null,
    // hence the `?.` below.
    const drag = JSON.parse(data.getData('text/plain')) as Partial<SafetyDrag> | null
    return drag?.type === 'safety-icon' && typeof drag.iconId === 'string' ? drag.iconId : undefined
  } catch {
    return undefined
  }
}

/** An icon that is dropped on the map stands where it was let go. */
export function takeDroppedIcons({ map, store }: MapContext, { placeIcon }: SafetyTools): void {
  const { view } = store.state
  const container = map.getContainer()

  const dragover = (event: DragEvent) => {
    if (!view.geoSafetyModeActive) return
    // Without this the browser allows no drop here, and `drop` would not fire.
    event.preventDefault()
    event.dataTransfer!.dropEffect = 'copy'
  }
  const drop = (event: DragEvent) => {
    const iconId = view.geoSafetyModeActive && event.dataTransfer && droppedIconId(event.dataTransfer)
    if (!iconId) return
    event.preventDefault()
    event.stopPropagation()
    // The event counts from the window, the map from its container: at 500 with the container's
    // left edge at 200, x is 300.
    const { left, top } = container.getBoundingClientRect()
    const place = placeAt(map, { x: event.clientX - left, y: event.clientY - top })
    if (place) placeIcon(iconId, { lat: place.lat, lng: place.lng })
  }
  container.addEventListener('dragover', dragover)
  container.addEventListener('drop', drop)
  onScopeDispose(() => {
    container.removeEventListener('dragover', dragover)
    container.removeEventListener('drop', drop)
  })
}
