import { ActiveSelection, type Canvas, type FabricObject } from 'fabric'
import { sameData } from '@/utils/data/sameData'
import { layersOf, type Layer } from './render/layers'
import type { Scene } from './scene'
import './shapes/cellObject'

interface Shown {
  inputs: unknown[]
  objects: FabricObject[]
}

/** New objects for the layers that have changed. */
export interface Rendered {
  layers: Layer[]
  fresh: Map<string, FabricObject[]>
}

/** The objects that show a drawing, kept in step with it; and the user's selection among them. */
export class CellObjects {
  private shown = new Map<string, Shown>()

  /** All objects, the lowest first. */
  get all(): FabricObject[] {
    return [...this.shown.values()].flatMap(({ objects }) => objects)
  }

  objectsOf(eId: string): readonly FabricObject[] {
    return this.shown.get(eId)?.objects ?? []
  }

  /** Renders what differs from what is shown; with `force` everything. */
  async renderElements(scene: Scene, force: boolean): Promise<Rendered> {
    const layers = layersOf(scene)
    const changed = layers.filter(({ key, inputs }) => {
      const shown = this.shown.get(key)
      return force || !shown || !sameData(shown.inputs, inputs)
    })
    const rendered = await Promise.all(
      changed.map(async (layer) => [layer.key, await layer.render()] as const),
    )
    return { layers, fresh: new Map(rendered) }
  }

  /** Puts new objects in the place of the old ones, all at once, also on the canvas when there is one. */
  adopt({ layers, fresh }: Rendered, canvas: Canvas | null): void {
    const selected = canvas?.getActiveObjects() ?? []
    const reselect = selected.some((object) => fresh.has(object.eId ?? ''))
    // Members of a selection have no places of their own until it is dissolved.
    if (reselect && selected.length > 1) canvas?.discardActiveObject()

    const before = this.shown
    this.shown = new Map(
      layers.map(({ key, inputs }) => {
        const kept = before.get(key)
        const typing = kept?.objects.some((object) => 'isEditing' in object && object.isEditing)
        const objects = typing ? undefined : fresh.get(key)
        return [key, objects ? { inputs, objects } : (kept ?? { inputs, objects: [] })]
      }),
    )
    if (!canvas) return
    this.putOn(canvas, reselect ? selected.flatMap((old) => this.successorOf(old) ?? []) : [])
  }

  /** Brings a canvas to hold exactly these objects. */
  putOn(canvas: Canvas, selection: FabricObject[] = []): void {
    const order = this.all
    const present = new Set(canvas.getObjects())
    canvas.add(...order.filter((object) => !present.has(object)))
    // Selected before the old object goes, so that nobody is told of an empty selection in between.
    if (selection.length) this.select(canvas, selection)
    const wanted = new Set(order)
    canvas.remove(...canvas.getObjects().filter((object) => !wanted.has(object)))
    layerObjects(canvas, order)
  }

  /** Takes note that these elements are shown already as the drawing now has them. */
  accept(scene: Scene, eIds: readonly string[]): void {
    for (const { key, inputs } of layersOf(scene)) {
      const shown = eIds.includes(key) && this.shown.get(key)
      if (shown) shown.inputs = inputs
    }
  }

  /** Has these elements rendered again. */
  forget(eIds: readonly string[]): void {
    for (const eId of eIds) {
      const shown = this.shown.get(eId)
      if (shown) shown.inputs = []
    }
  }

  select(canvas: Canvas, objects: readonly FabricObject[]): void {
    if (objects.length > 1) canvas.setActiveObject(new ActiveSelection([...objects], { canvas }))
    else if (objects[0]) canvas.setActiveObject(objects[0])
  }

  /** The object that now shows what this one showed: the same half of a track, for example. */
  private successorOf(old: FabricObject): FabricObject | undefined {
    return this.objectsOf(old.eId ?? '').find((object) => object.part === old.part && object.selectable)
  }
}

/** Lays a canvas's objects over each other in this order, the lowest first. */
function layerObjects(canvas: Canvas, order: readonly FabricObject[]): void {
  order.forEach((object, index) => {
    if (canvas.item(index) !== object) canvas.moveObjectTo(object, index)
  })
}
