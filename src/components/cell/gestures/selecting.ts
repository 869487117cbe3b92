import type { Canvas } from 'fabric'
import { emitter } from '@/emitter'
import { isOnPage } from '@/utils/keyTarget'
import type { DrawingBase } from '../DrawingBase'
import { onWaypointNotice, tellSelection } from '../events'

/** Tells the toolbar what is selected, and lets go of it when the user turns elsewhere. */
export function bindSelecting(cell: DrawingBase, canvas: Canvas): () => void {
  const tell = () => {
    const [object, ...others] = canvas.getActiveObjects()
    const kind = others.length ? undefined : object?.kind
    if (kind === 'Track' || kind === 'Road') tellSelection('road-type-selected')
    else if (kind === 'ArrowDistance') tellSelection('arrow-distance-selected')
    else tellSelection('selection-cleared')
  }
  canvas.on('selection:created', tell)
  canvas.on('selection:created', () => {
    cell.selectWaypoint()
    cell.onSelection()
  })
  canvas.on('selection:updated', tell)
  canvas.on('selection:cleared', tell)

  const deselect = () => cell.onDeselectAll()
  const pointerElsewhere = ({ target }: Event) => {
    if (!canvas.getActiveObject() || !isOnPage(target) || cell.container.contains(target)) return
    // Road types are chosen for the selected road, and menu items act on what is selected.
    const keeps = `.vl-menu-item, .keeps-selection${cell.kind === 'tulip' ? ', .road-tools' : ''}`
    if (!target.closest(keeps)) deselect()
  }
  document.addEventListener('mousedown', pointerElsewhere, true)
  const releaseAll = emitter.on('deselect-all', deselect)
  const releaseNotice = onWaypointNotice('deselect-all-', cell.uuid, deselect)
  return () => {
    document.removeEventListener('mousedown', pointerElsewhere, true)
    releaseAll()
    releaseNotice()
  }
}
