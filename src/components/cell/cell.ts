import type { Canvas } from 'fabric'
import type { CellKind } from '@/utils/drawing/tulip/frame'

/** Class of the element around each cell, by which rows and exports find it. */
export const CELL_CLASS: Record<CellKind, string> = {
  tulip: 'tulipcanvas',
  notes: 'notescanvas',
  organizerNotes: 'organizernotescanvas',
}

/** One drawing of one waypoint, as rows, print and exports see it. */
export interface Cell {
  readonly kind: CellKind
  readonly uuid: string
  /** None until the cell has first been drawn. */
  readonly canvas: Canvas | null
  /** Draws what has changed; with `force` everything, also while the row is out of view. */
  renderAll(force?: boolean): Promise<void>
  /** The cell as it prints: SVG of twice its size in drawing units. */
  captureSvg(): Promise<string>
  /** The cell as a PNG data URL, `scale` pixels to the drawing unit. */
  capturePng(scale?: number): Promise<string>
  /** Lets go of what is selected in the cell. */
  onDeselectAll(): void
}

/** The element around a cell, which carries it for readers outside the page's components. */
export interface CellContainer extends HTMLElement {
  _drawingComponent?: Cell
  _canvas?: Canvas
}

/** The cell drawn in a row, or none when the row has no such cell. */
export function cellOf(row: Element, kind: CellKind): Cell | undefined {
  return row.querySelector<CellContainer>(`.${CELL_CLASS[kind]}`)?._drawingComponent
}
