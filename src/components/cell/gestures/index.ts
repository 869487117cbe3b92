import type { Canvas } from 'fabric'
import type { DrawingCell } from '../DrawingCell'
import { bindBending } from './bending'
import { bindDropping } from './dropping'
import { bindKeys } from './keys'
import { bindMenu } from './menu'
import { bindStreetImages } from './streetImages'
import { bindRoadTools } from './roadTools'
import { bindSelecting } from './selecting'
import { bindTools } from './tools'
import { bindTransforming } from './transforming'
import { bindTyping } from './typing'

/** Everything that the user can do in a cell; the result ends it all. */
export function bindGestures(cell: DrawingCell, canvas: Canvas): () => void {
  bindBending(cell, canvas)
  bindTransforming(cell, canvas)
  bindTyping(cell, canvas)
  const releases = [
    bindSelecting(cell, canvas),
    bindKeys(cell, canvas),
    bindMenu(cell, canvas),
    bindDropping(cell, canvas),
    bindTools(cell, canvas),
    ...(cell.kind === 'tulip' ? [bindRoadTools(cell, canvas)] : []),
    ...(cell.kind === 'notes' ? [bindStreetImages(cell)] : []),
  ]
  return () => releases.forEach((release) => release())
}
