import type { Canvas } from 'fabric'
import type { DrawingBase } from '../DrawingBase'
import { bindBending } from './bending'
import { bindCodeRequests } from './codes'
import { bindDropping } from './dropping'
import { bindKeys } from './keys'
import { bindLiveMarkers } from './liveMarkers'
import { bindMenu } from './menu'
import { bindProperties } from './properties'
import { bindStreetImages } from './streetImages'
import { bindRoadTools } from './roadTools'
import { bindSelecting } from './selecting'
import { bindTools } from './tools'
import { bindTransforming } from './transforming'
import { bindTyping } from './typing'

/** What others ask of a cell, also while it is a still picture; the result ends that. */
export function bindNotices(cell: DrawingBase): () => void {
  if (cell.kind === 'tulip') return bindRoadTools(cell)
  if (cell.kind !== 'notes') return () => {}
  const releases = [bindStreetImages(cell), bindLiveMarkers(cell), bindCodeRequests(cell)]
  return () => releases.forEach((release) => release())
}

/** Everything that the user can do in a cell; the result ends it all. */
export function bindGestures(cell: DrawingBase, canvas: Canvas): () => void {
  bindBending(cell, canvas)
  bindTransforming(cell, canvas)
  bindProperties(cell, canvas)
  const releases = [
    bindTyping(cell, canvas),
    bindSelecting(cell, canvas),
    bindKeys(cell, canvas),
    bindMenu(cell, canvas),
    bindDropping(cell, canvas),
    bindTools(cell, canvas),
  ]
  return () => releases.forEach((release) => release())
}
