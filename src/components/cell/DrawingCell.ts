import { Canvas, IText } from 'fabric'
import { ref } from 'vue'
import { CANVAS_SCALE } from '../../constants'
import type { Waypoint } from '../../model/types'
import type { ProgramStore } from '../../stores'
import { keepFromDrafting } from '../../utils/drawingEdits/elements'
import type { CellKind, Size } from '../../utils/tulip/frame'
import { CanvasDrawing } from './CanvasDrawing'
import type { Cell, CellContainer } from './cell'
import { drawCell, type DrawnCell } from './drawCell'
import { followRoadbook } from './followRoadbook'
import { cellFontsReady } from './fonts'
import { bindGestures } from './gestures'
import { sceneOf, type Scene } from './scene'

/** How long a cell stays out of view before it gives its bitmaps back, in milliseconds. */
const PARK_AFTER = 1500

/**
 * One drawing of one waypoint on a canvas. The roadbook owns the drawing: the canvas shows it, and
 * every gesture is one edit of the waypoint. The canvas comes into being when the cell is first drawn,
 * and its bitmaps go while the row is out of view.
 */
export class DrawingCell implements Cell {
  canvas: Canvas | null = null
  /** Opens for typing as soon as it is drawn. */
  textToOpen: string | null = null
  /** Become the selection as soon as they are drawn. */
  toSelect: string[] = []

  private drawing: CanvasDrawing | null = null
  /** Followed by the page, so that a cell out of view looks at nothing. */
  readonly isVisible = ref(false)
  private size: Size = { width: 0, height: 0 }
  private lastPass: Promise<void> = Promise.resolve()
  private parked = false
  private parkTimer: ReturnType<typeof setTimeout> | undefined
  private releaseGestures: (() => void) | undefined
  private destroyed = false
  private readonly unfollow: () => void

  constructor(
    readonly container: CellContainer,
    readonly store: ProgramStore,
    readonly uuid: string,
    readonly kind: CellKind,
    /** Called when something in the cell is selected or its menu opens. */
    readonly onSelect: () => void,
  ) {
    container._drawingComponent = this
    this.unfollow = followRoadbook(this)
  }

  /** The waypoint as the roadbook has it now. */
  get waypoint(): Waypoint | undefined {
    const { roadbook, revisions } = this.store.state.roadbook
    return roadbook.waypoints[revisions.indexOf(this.uuid)]
  }

  get scene(): Scene | undefined {
    const { waypoint } = this
    const { roadbook, view } = this.store.state
    return waypoint && sceneOf(roadbook.roadbook, waypoint, this.kind, view.layoutAssistant)
  }

  /** One gesture, one step of undo. False when the change leaves the waypoint as it was. */
  edit(change: (waypoint: Waypoint) => Waypoint): boolean {
    const before = this.waypoint
    const after = before && change(before)
    if (!after || after === before) return false
    this.store.commit('updateWaypoint', keepFromDrafting(after, before))
    return true
  }

  /** The same for a gesture whose result the canvas shows already, as far as these elements go. */
  editAsShown(eIds: readonly string[], change: (waypoint: Waypoint) => Waypoint): void {
    if (!this.edit(change)) return
    const { scene } = this
    if (scene) this.drawing?.accept(scene, eIds)
  }

  /** Draws these elements again: the canvas shows them as they are not. */
  redraw(eIds: readonly string[]): void {
    this.drawing?.forget(eIds)
    void this.renderAll()
  }

  async renderAll(force = false): Promise<void> {
    if (this.destroyed || (!force && !this.isVisible.value)) return
    this.canvas ??= this.createCanvas()
    this.unpark()
    const pass = this.lastPass.then(() => this.pass(force))
    this.lastPass = pass.catch(() => {})
    try {
      await pass
    } finally {
      if (!this.isVisible.value) this.parkLater()
    }
  }

  async captureSvg(): Promise<string> {
    return (await this.draw()).svg()
  }

  async capturePng(scale?: number): Promise<string> {
    return (await this.draw()).png(scale)
  }

  private draw(): Promise<DrawnCell> {
    const { roadbook, view } = this.store.state
    if (!this.waypoint) throw new Error('The waypoint of this cell is gone')
    return drawCell(roadbook.roadbook, this.waypoint, this.kind, view.layoutAssistant)
  }

  deselect(): void {
    if (!this.canvas?.getActiveObject()) return
    this.canvas.discardActiveObject()
    this.canvas.requestRenderAll()
  }

  /** Selects the objects that show these elements. */
  select(eIds: readonly string[]): void {
    this.drawing?.select(
      eIds.flatMap((eId) => this.drawing!.objectsOf(eId).find((one) => one.selectable) ?? []),
    )
    this.canvas?.requestRenderAll()
  }

  visibilityChanged(visible: boolean): void {
    this.isVisible.value = visible
    if (visible) void this.renderAll()
    else this.parkLater()
  }

  destroy(): void {
    this.destroyed = true
    clearTimeout(this.parkTimer)
    this.unfollow()
    this.releaseGestures?.()
    void this.canvas?.dispose()
    this.canvas = null
  }

  private createCanvas(): Canvas {
    const element = document.createElement('canvas')
    this.container.prepend(element)
    const canvas = new Canvas(element, {
      // The page's own menu event opens ours; other buttons than the first don't draw.
      stopContextMenu: false,
      fireRightClick: false,
      fireMiddleClick: false,
      preserveObjectStacking: true,
      perPixelTargetFind: true,
      targetFindTolerance: 5,
      enableRetinaScaling: true,
      renderOnAddRemove: false,
      selection: this.kind !== 'tulip',
      selectionColor: 'rgba(76, 199, 255, 0.15)',
      selectionBorderColor: 'rgb(76, 199, 255)',
    })
    canvas.setZoom(CANVAS_SCALE)
    this.drawing = new CanvasDrawing(canvas)
    this.container._canvas = canvas
    this.canvas = canvas
    this.releaseGestures = bindGestures(this, canvas)
    return canvas
  }

  private async pass(force: boolean): Promise<void> {
    await cellFontsReady()
    const { canvas, drawing } = this
    if (!canvas || !drawing) return
    for (;;) {
      const { scene } = this
      if (!scene || this.destroyed) return
      const repaint = await drawing.repaint(scene, force)
      await endOfGesture(canvas)
      if (this.destroyed) return
      // An edit made meanwhile is what the cell has to show.
      if (this.waypoint !== scene.waypoint) continue
      this.fit(scene.size)
      drawing.show(repaint, scene.background)
      this.openNew()
      canvas.renderAll()
      return
    }
  }

  private openNew(): void {
    if (this.toSelect.some((eId) => this.drawing?.objectsOf(eId).length)) {
      this.select(this.toSelect)
      this.toSelect = []
    }
    const text = this.textToOpen && this.drawing?.objectsOf(this.textToOpen)[0]
    if (!text) return
    this.textToOpen = null
    if (!this.isVisible.value || !(text instanceof IText)) return
    this.canvas?.setActiveObject(text)
    text.enterEditing()
    text.selectAll()
  }

  /** The canvas holds two pixels to the drawing unit, which is one pixel of the page. */
  private fit(size: Size): void {
    if (this.size.width === size.width && this.size.height === size.height) return
    this.size = size
    const { width, height } = size
    this.canvas?.setDimensions({ width: width * CANVAS_SCALE, height: height * CANVAS_SCALE })
    this.canvas?.setDimensions({ width, height }, { cssOnly: true })
  }

  private parkLater(): void {
    if (!this.canvas || this.parked || this.parkTimer !== undefined) return
    this.parkTimer = setTimeout(() => {
      this.parkTimer = undefined
      if (this.isVisible.value || !this.canvas) return
      this.canvas.setDimensions({ width: 1, height: 1 }, { backstoreOnly: true })
      this.parked = true
    }, PARK_AFTER)
  }

  private unpark(): void {
    clearTimeout(this.parkTimer)
    this.parkTimer = undefined
    if (!this.parked) return
    const { width, height } = this.size
    this.canvas?.setDimensions(
      { width: width * CANVAS_SCALE, height: height * CANVAS_SCALE },
      { backstoreOnly: true },
    )
    this.parked = false
  }
}

/** Objects stay where they are while one of them is being dragged. */
async function endOfGesture(canvas: Canvas): Promise<void> {
  while (canvas._currentTransform) await new Promise<unknown>((done) => canvas.once('mouse:up', done))
}
