import type { FabricObject, Textbox } from 'fabric'
import type { TextElement } from '@/model/elements'
import { textBox, type TextBox } from '@/utils/drawing/textBox'
import type { Scene } from '../scene'
import { CellText } from '../shapes/CellText'

export const CELL_FONT = 'Arial'

export function textInputs(element: TextElement, scene: Scene): unknown[] {
  return [textBox(element, scene)]
}

export function renderText(element: TextElement, scene: Scene): FabricObject[] {
  return [textObject(textBox(element, scene), scene)]
}

function textObject(box: TextBox, scene: Scene): Textbox {
  const { text, x, y, originY, color, styles, ...look } = box
  const object = new CellText(text, {
    ...look,
    fill: color,
    // The library writes into the styles while their text is edited.
    styles: structuredClone(styles),
    fontFamily: CELL_FONT,
    evented: look.selectable,
    lockScalingFlip: true,
  })
  const half = originY === 'top' ? (object.height * object.scaleY) / 2 : 0
  object.set({ left: x, top: y + half })
  if (scene.kind !== 'tulip') object.setControlsVisibility({ mtr: false, bottomRotate: false })
  object.setCoords()
  return object
}

/** Makes a text as wide as its longest line: it breaks only where its author has broken it. */
export function unbreak(text: Textbox): void {
  text.set({ width: Number.MAX_SAFE_INTEGER })
  text.initDimensions()
  text.set({ width: Math.ceil(text.calcTextWidth()) + 1 })
  text.initDimensions()
}
