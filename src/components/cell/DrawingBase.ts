import { IText, type Canvas } from 'fabric'
import { ref } from 'vue'
import { CANVAS_SCALE } from '@/constants'
import type { EtMarker } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { keepFromDrafting } from '@/utils/drawing/edits/elements'
import type { Command } from '@/utils/route/commands/command'
import { beginPhase, countEvent } from '@/utils/usage/renderTiming'
import { Queue } from '@/utils/data/queue'
import { sameData } from '@/utils/data/sameData'
import { cellSize, type CellKind } from '@/utils/drawing/tulip/frame'
import type { Cell, CellContainer } from './cell'
import { CellCanvas } from './CellCanvas'
import { CellObjects } from './CellObjects'
import { drawCell, type DrawnCell } from './drawCell'
import { followRoadbook } from './followRoadbook'
import { cellFontsReady } from './fonts'
import { bindGestures, bindNotices } from './gestures'
import { isPlacedElsewhere, sceneOf, type Scene } from './scene'
import { hangStill, isFrameFull, isSamePainting, nextFrame, takeStillDown, type Painting } from './still'

/** How long a cell stays out of view before it gives its bitmaps and objects back, in milliseconds. */
const PARK_AFTER = 1500

/** When a cell that was scrolled under the pointer counts as the one to use, in milliseconds. */
const AT_REST_AFTER = 100

type LiveMarker = Pick<EtMarker, 'index' | 'distance' | 'heading'>

/** What comes before any gesture. A pointer under which the list scrolls does not move. */
const APPROACHES = ['pointermove', 'focusin', 'dragenter'] as const

/**
 * One drawing of one waypoint. The roadbook owns it: the cell shows it, and every gesture is one edit
 * of the waypoint. A cell in view is a still picture; it becomes a canvas with all its gestures when
 * the user comes near, and nothing at all while its row is out of view.
 */
export class DrawingBase implements Cell {
  canvas: CellCanvas | null = null
  /** Opens for typing as soon as it is drawn. */
  textToOpen: string | null = null
  /** The text placed last, with the step that has placed it, until it is typed. */
  placed?: { eId: string; step?: Command }
  /** Become the selection as soon as they are drawn. */
  toSelect: string[] = []
  /** Followed by the page, so that a cell out of view looks at nothing. */
  readonly visible = ref(false)

  private objects = new CellObjects()
  /** What is shown in the place of a waypoint until the cell is asked to draw what the roadbook has. */
  private live?: { of: Waypoint; shown: Waypoint }
  private still: HTMLCanvasElement | null = null
  /** What the still picture shows. */
  private painted: Painting | undefined
  private readonly renderPasses = new Queue()
  private parkTimer: ReturnType<typeof setTimeout> | undefined
  private releaseGestures: (() => void) | undefined
  private readonly releases: (() => void)[]
  private destroyed = false

  constructor(
    readonly container: CellContainer,
    readonly store: ProgramStore,
    readonly uuid: string,
    readonly kind: CellKind,
    /** Called when something in the cell is selected or its menu opens. */
    readonly onSelection: () => void,
  ) {
    container._drawingComponent = this
    for (const approach of APPROACHES) container.addEventListener(approach, this.init)
    container.addEventListener('pointerenter', this.initAtRest)
    this.releases = [followRoadbook(this), bindNotices(this)]
  }

  /** The waypoint as the roadbook has it now. */
  get waypoint(): Waypoint | undefined {
    const { roadbook, revisions } = this.store.state.roadbook
    return roadbook.waypoints[revisions.indexOf(this.uuid)]
  }

  /** The layout assistant sees to what is edited here. */
  get isAssisted(): boolean {
    return this.kind === 'notes' && this.store.state.view.layoutAssistant
  }

  get scene(): Scene | undefined {
    const { waypoint, live } = this
    const { roadbook } = this.store.state.roadbook
    return waypoint && sceneOf(roadbook, live?.of === waypoint ? live.shown : waypoint, this.kind)
  }

  /** Makes the waypoint the roadbook's selected one, on which toolbar and menus act. */
  selectWaypoint(): void {
    const { waypoint, store } = this
    const { selectedWptId, multiSelectEnd } = store.state.roadbook
    if (waypoint && (selectedWptId !== waypoint.waypointid || multiSelectEnd >= 0))
      store.commit('waypointSelected', waypoint.waypointid)
  }

  /** Shows a distance marker as it reads while its point is being dragged on the map. */
  previewMarker(marker: LiveMarker): void {
    if (this.waypoint) this.preview(withMarker(this.waypoint, marker))
  }

  /** Shows the waypoint as an edit would leave it that still goes on. */
  preview(shown: Waypoint): Scene | undefined {
    const { waypoint } = this
    if (!waypoint) return undefined
    this.live = { of: waypoint, shown }
    void this.render(false)
    return this.scene
  }

  /** One gesture, one step of undo, which it gives back. None when the change leaves the waypoint as it was. */
  edit(change: (waypoint: Waypoint) => Waypoint): Command | undefined {
    const before = this.waypoint
    const after = before && change(before)
    if (!after || sameData(after, before)) return undefined
    const { store } = this
    return store.state.roadbook.commandHistory.stepOf(() =>
      store.commit('updateWaypoint', keepFromDrafting(after, before)),
    )
  }

  /** The same for a gesture whose result the canvas shows already, as far as these elements go. */
  editAsShown(eIds: readonly string[], change: (waypoint: Waypoint) => Waypoint): void {
    if (!this.edit(change)) return
    const { scene } = this
    if (!scene) return
    this.objects.accept(scene, eIds)
    const moved = eIds.filter((eId) => isPlacedElsewhere(scene, eId))
    if (moved.length) this.redraw(moved)
  }

  /** Draws these elements again: the canvas shows them as they are not. */
  redraw(eIds: readonly string[]): void {
    this.objects.forget(eIds)
    void this.renderAll()
  }

  renderAll(force = false): Promise<void> {
    this.live = undefined
    return this.render(force)
  }

  private async render(force: boolean): Promise<void> {
    if (this.destroyed || (!force && !this.visible.value)) return
    this.cancelPark()
    if (force) this.init()
    try {
      await this.renderPasses.add(async () => {
        const end = beginPhase(`renderPass.${this.kind}${force ? '.forced' : ''}`)
        await this.renderPass(force).finally(end)
      })
    } finally {
      if (!this.visible.value) this.armPark()
    }
  }

  async captureSvg(): Promise<string> {
    return (await this.draw()).svg()
  }

  async capturePng(scale?: number): Promise<string> {
    return (await this.draw()).png(scale)
  }

  private draw(): Promise<DrawnCell> {
    const { roadbook } = this.store.state
    if (!this.waypoint) throw new Error('The waypoint of this cell is gone')
    return drawCell(roadbook.roadbook, this.waypoint, this.kind)
  }

  onDeselectAll(): void {
    if (!this.canvas?.getActiveObject()) return
    this.canvas.discardActiveObject()
    this.canvas.requestRenderAll()
  }

  visibilityChanged(visible: boolean): void {
    countEvent(`${visible ? 'visible' : 'hidden'}.${this.kind}`)
    this.visible.value = visible
    if (visible) return this.cancelPark()
    // While the list scrolls, the browser goes through all surfaces of the page for every frame.
    this.removeStill()
    this.armPark()
  }

  baseDestroy(): void {
    this.destroyed = true
    this.cancelPark()
    this.parkCanvas()
    for (const approach of APPROACHES) this.container.removeEventListener(approach, this.init)
    this.container.removeEventListener('pointerenter', this.initAtRest)
    for (const release of this.releases) release()
  }

  /** Turns the still picture into a canvas that answers to the user. */
  readonly init = (): void => {
    if (this.canvas || this.destroyed) return
    countEvent('canvas.init')
    const element = document.createElement('canvas')
    this.container.prepend(element)
    const size = cellSize(this.kind, this.store.state.roadbook.roadbook.current_style)
    const canvas = new CellCanvas(element, size, this.kind !== 'tulip')
    this.canvas = canvas
    this.container._canvas = canvas
    this.objects.putOn(canvas)
    canvas.backgroundColor = this.scene?.background ?? ''
    canvas.renderAll()
    this.removeStill()
    this.releaseGestures = bindGestures(this, canvas)
  }

  /** Cells that the list only carries past the pointer stay pictures. */
  private readonly initAtRest = (): void => {
    setTimeout(() => this.container.matches(':hover') && this.init(), AT_REST_AFTER)
  }

  private async renderPass(force: boolean): Promise<void> {
    await cellFontsReady()
    for (;;) {
      const { scene, waypoint, objects } = this
      if (!scene || this.destroyed) return
      const rendered = await objects.renderElements(scene, force)
      if (this.canvas) await endOfGesture(this.canvas)
      while (!this.canvas && isFrameFull()) await nextFrame()
      // Gone by while it waited.
      if (this.destroyed || !(force || this.visible.value)) return
      // An edit made meanwhile is what the cell has to show.
      if (this.waypoint !== waypoint || objects !== this.objects) continue
      objects.adopt(rendered, this.canvas)
      this.show(scene)
      return
    }
  }

  private show({ size, background }: Scene): void {
    const { toSelect, textToOpen } = this
    // What is not there by now will not come, or only much later, when its author is busy elsewhere.
    this.toSelect = []
    this.textToOpen = null
    if (this.canvas) {
      this.canvas.fit(size)
      this.canvas.backgroundColor = background
      this.selectNew(this.canvas, toSelect, textToOpen)
      this.canvas.renderAll()
      return
    }
    // As many pixels as the canvas will have, so that nothing stirs when it takes over.
    const scale = CANVAS_SCALE * devicePixelRatio
    const isSharp = this.still?.width === Math.floor(size.width * scale)
    const painting = { size, background, objects: this.objects.all }
    if (isSharp && this.painted && isSamePainting(this.painted, painting)) return
    this.painted = painting
    if (!this.still) {
      this.still = document.createElement('canvas')
      this.container.prepend(this.still)
    }
    hangStill(this.still, painting, scale)
  }

  private selectNew(canvas: Canvas, toSelect: readonly string[], textToOpen: string | null): void {
    const added = toSelect.flatMap((eId) => this.objects.objectsOf(eId).find((one) => one.selectable) ?? [])
    if (added.length) {
      canvas.discardActiveObject()
      this.objects.select(canvas, added)
    }
    const text = textToOpen && this.objects.objectsOf(textToOpen)[0]
    if (!this.visible.value || !(text instanceof IText)) return
    canvas.setActiveObject(text)
    text.enterEditing()
    text.selectAll()
  }

  private cancelPark(): void {
    clearTimeout(this.parkTimer)
    this.parkTimer = undefined
  }

  private armPark(): void {
    this.parkTimer ??= setTimeout(() => {
      this.parkTimer = undefined
      if (!this.visible.value) this.parkCanvas()
    }, PARK_AFTER)
  }

  /** Gives everything back; the next pass starts anew. */
  private parkCanvas(): void {
    this.releaseGestures?.()
    this.releaseGestures = undefined
    const { canvas } = this
    if (canvas) countEvent('canvas.parked')
    this.canvas = null
    delete this.container._canvas
    if (canvas) {
      const surfaces = [canvas.lowerCanvasEl, canvas.upperCanvasEl]
      void canvas.dispose().then(() => surfaces.forEach(discard))
    }
    this.removeStill()
    this.objects = new CellObjects()
  }

  private removeStill(): void {
    if (this.still) takeStillDown(this.still)
    this.still = null
  }
}

function withMarker(waypoint: Waypoint, { index, distance, heading }: LiveMarker): Waypoint {
  const etDistanceMarkers = waypoint.etDistanceMarkers?.map((marker) =>
    marker.index === index ? { ...marker, distance, heading } : marker,
  )
  return { ...waypoint, etDistanceMarkers }
}

/** A surface taken off the page keeps its bitmap until the next clean-up, minutes later. */
function discard(surface: HTMLCanvasElement): void {
  surface.remove()
  surface.width = surface.height = 0
}

/** Objects stay where they are while one of them is being dragged. */
async function endOfGesture(canvas: Canvas): Promise<void> {
  while (canvas._currentTransform) await new Promise<unknown>((done) => canvas.once('mouse:up', done))
}
