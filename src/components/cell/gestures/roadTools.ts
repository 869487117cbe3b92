import type { Canvas } from 'fabric'
import { emitter } from '@/emitter'
import type { Point, RoadElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { changeElement, elementsOf, withElements } from '@/utils/drawing/edits/elements'
import { junctionOf } from '@/utils/drawing/tulip/frame'
import { snapTo } from '@/utils/drawing/tulip/roads'
import { sideRoadMarks } from '@/utils/drawing/tulip/trackMarks'
import type { DrawingBase } from '../DrawingBase'
import { onWaypointNotice } from '../events'
import { TulipRoadLike } from '../shapes/TulipRoadLike'
import { addHandles } from './bending'

/** What the toolbar does to the selected tulip: road types, handles, and a fresh start. */
export function bindRoadTools(cell: DrawingBase): () => void {
  const selection = () => cell.canvas?.getActiveObjects() ?? []
  const releases = [
    onWaypointNotice('changeRoadType', cell.uuid, ({ typeId }) =>
      cell.edit((waypoint) => withRoadType(waypoint, typeId, selection())),
    ),
    onWaypointNotice('addHandles', cell.uuid, (by) => {
      const [shape, ...others] = selection()
      if (shape && !others.length) addHandles(cell, shape, by)
    }),
    onWaypointNotice('reset-selected-tulip-', cell.uuid, () => {
      // A text that is being typed, here or in the notes, is stored first: undo brings it back as it was.
      emitter.emit('deselect-all')
      cell.store.commit('resetTulip')
    }),
  ]
  return () => releases.forEach((release) => release())
}

type Selected = { eId?: string; part?: string }

/** Each selected road takes the type; a track's halves have types of their own. */
function withRoadType(waypoint: Waypoint, typeId: number, selected: readonly Selected[]): Waypoint {
  return selected.reduce(
    (edited, { eId = '', part }) =>
      changeElement(edited, 'tulip', eId, (element) => {
        if (element.type === 'Road') return { ...element, typeId }
        if (element.type !== 'Track') return element
        return part === 'track-in'
          ? { ...element, roadIn: { ...element.roadIn, typeId }, selection: part }
          : { ...element, roadOut: { ...element.roadOut, typeId }, selection: 'track-out' }
      }),
    waypoint,
  )
}

/** New roads leave the junction and lie right under the track; the first of several on top. */
export function addRoads(waypoint: Waypoint, roads: readonly RoadElement[]): Waypoint {
  const elements = elementsOf(waypoint, 'tulip')
  const track = elements.findIndex(({ type }) => type === 'Track')
  if (track < 0 || !roads.length) return waypoint
  const added = roads.toReversed().map((road) => ({ ...road, z: track }))
  return withElements(waypoint, 'tulip', elements.toSpliced(track, 0, ...added))
}

export function newRoad(end: Point, typeId?: number): RoadElement {
  return { type: 'Road', eId: crypto.randomUUID(), end, ...(typeId && { typeId }) }
}

/** A road on its way from the toolbar: shown where it would come to lie, and dropped there. */
export class RoadPreview {
  private shape: TulipRoadLike | null = null

  constructor(
    private readonly cell: DrawingBase,
    private readonly canvas: Canvas,
  ) {}

  move(pointer: Point, typeId: number): void {
    const { scene } = this.cell
    const road = this.roadTo(pointer, typeId)
    if (!scene || !road) return
    const marks = sideRoadMarks(road, scene.track, scene.look)
    if (this.shape && this.canvas.contains(this.shape)) this.shape.show(marks)
    else {
      this.shape = new TulipRoadLike('road', marks)
      this.shape.set({ selectable: false, evented: false })
      const track = this.canvas.getObjects().findIndex(({ kind }) => kind === 'Track')
      this.canvas.insertAt(Math.max(0, track), this.shape)
    }
    this.canvas.requestRenderAll()
  }

  clear(): void {
    if (this.shape) this.canvas.remove(this.shape)
    this.shape = null
    this.canvas.requestRenderAll()
  }

  drop(pointer: Point, typeId: number): void {
    const road = this.roadTo(pointer, typeId)
    this.clear()
    if (!road) return
    this.cell.toSelect = [road.eId]
    this.cell.edit((waypoint) => addRoads(waypoint, [road]))
  }

  private roadTo(pointer: Point, typeId: number): RoadElement | undefined {
    const { scene } = this.cell
    if (!scene) return undefined
    const junction = junctionOf(scene.track, scene.format)
    return newRoad(snapTo({ x: pointer.x - junction.x, y: pointer.y - junction.y }), typeId)
  }
}
