/*
 * Carries elements between a cell's drawing and the system clipboard. Copying writes the selection
 * as RTF next to a fixed plain text. Pasting tries a PNG first, then RTF, then plain text, and
 * whatever it finds ends in pasteCanvasObjects, which drops what does not fit and adds the rest in
 * one edit. Pictures from elsewhere enter through addPicture too, so they get the same checks.
 */
import type { Canvas } from 'fabric'
import { platform } from '@/api/platformAPI'
import { addIcon } from '@/stores/view/icons/addIcons'
import { DEFAULT_ICON_WIDTH } from '@/constants'
import type { LayeredElement, Point } from '@/model/elements'
import type { SectionHeader } from '@/model/types'
import {
  besideLikes,
  readEntries,
  writeEntries,
  ELEMENTS_ON_CLIPBOARD,
} from '@/utils/drawing/edits/clipboard'
import { makeWay } from '@/utils/drawing/edits/arrangeNotes'
import { withPastedControls } from '@/utils/drawing/edits/dropControl'
import { addElements } from '@/utils/drawing/edits/elements'
import { keepInside } from '@/utils/drawing/edits/keepInside'
import { hasPlaceFor } from '@/utils/drawing/etMarkers/editMarkers'
import type { DrawingBase } from '../DrawingBase'
import { tallnessOf } from '../pictures'

/**
 * Used for pictures and texts that are pasted without a pointer position.
 */
const CORNER = { x: 25, y: 25 }

/** Copies the selected elements; false when nothing is selected. */
export async function onCanvasCopy(cell: DrawingBase, canvas: Canvas): Promise<boolean> {
  const { scene } = cell
  // Canvas objects without an eId do not stand for an element and are left out.
  const objects = canvas.getActiveObjects().filter(({ eId }) => eId)
  if (!scene || !objects.length) return false
  const copied = objects.flatMap((object) => {
    const element = scene.elements.find(({ eId }) => eId === object.eId)
    const shownText = 'text' in object ? String(object.text) : undefined
    // An empty list makes flatMap drop the object: its element is not in the scene, or it is a
    // Track.
    return element && element.type !== 'Track' ? [{ element, shownText }] : []
  })
  // Leaves the clipboard as it was. The false also matters to cutting, which deletes only after a
  // successful copy.
  if (!copied.length) return false
  const rtf = writeEntries(copied, scene.iconAssets, scene.waypoint.sectionHeader)
  // Takes the place of everything that was there.
  await platform.clipboard.write({ rtf, text: ELEMENTS_ON_CLIPBOARD })
  return true
}

/** Pastes elements, a picture or a text; one that comes alone goes to the pointer, where there is one. */
export async function onCanvasPaste(cell: DrawingBase, at?: Point): Promise<void> {
  cell.onDeselectAll()
  const formats = await platform.clipboard.availableFormats()
  // With both a PNG and RTF on the clipboard, the picture wins.
  if (formats.includes('image/png')) return pasteImage(cell, at)
  if (formats.includes('text/rtf')) {
    const pasted = readEntries(
      await platform.clipboard.readRTF(),
      at,
      cell.store.state.roadbook.roadbook.current_style,
    )
    // RTF that holds no entries falls through to the plain text below.
    if (pasted) {
      for (const asset of pasted.assets) cell.store.commit('addIconAsset', asset)
      const [first, ...others] = pasted.elements
      const { scene } = cell
      // Holds for exactly one element pasted without a pointer; with a pointer, readEntries has
      // already been given the place.
      const isAlone = scene && first && !others.length && !at
      const elements = isAlone ? [besideLikes(first, scene.elements, scene.size)] : pasted.elements
      pasteCanvasObjects(cell, elements, pasted.sectionHeader)
      return
    }
  }
  if (formats.includes('text/plain')) await pasteText(cell, at)
}

/** Adds elements to the drawing and selects them. */
function pasteCanvasObjects(
  cell: DrawingBase,
  elements: readonly LayeredElement[],
  sectionHeader?: SectionHeader,
): void {
  const { scene } = cell
  if (!scene) return
  // Roads meet in a tulip only.
  const fitting = elements.filter(
    (element) => (element.type !== 'Road' || cell.kind === 'tulip') && hasPlaceFor(scene.waypoint, element),
  )
  if (!fitting.length) return
  cell.toSelect = fitting.map(({ eId }) => eId)
  // Worked out once, so that the edit adds and then arranges the same elements.
  const whole = fitting.map((element) => keepInside(element, scene.size))
  cell.edit((waypoint) => {
    const added = addElements(waypoint, cell.kind, ...whole)
    if (cell.kind !== 'notes') return added
    const pasted = withPastedControls(added, whole, sectionHeader, scene)
    if (cell.isAssisted) return pasted
    // Each pasted element makes way in the result of the one before it.
    return whole.reduce((edited, { eId }) => makeWay(edited, eId, scene), pasted)
  })
}

async function pasteImage(cell: DrawingBase, at = CORNER): Promise<void> {
  const src = await platform.clipboard.readImage()
  if (!src) return
  await addPicture(cell, src, at)
  await addIcon({ src })
}

/** A picture from outside the program becomes an icon of the drawing. */
export async function addPicture(cell: DrawingBase, src: string, at: Point): Promise<void> {
  const w = DEFAULT_ICON_WIDTH
  // The factor is height over width: a picture half as tall as it is wide gets h = w / 2.
  const h = w * (await tallnessOf(src))
  // One past the last index: with three elements in the drawing, z is 3. It is read after the
  // wait, so it counts what was added meanwhile.
  const z = cell.scene?.elements.length
  pasteCanvasObjects(cell, [{ type: 'Icon', eId: crypto.randomUUID(), ...at, z, w, h, src }])
}

async function pasteText(cell: DrawingBase, at = CORNER): Promise<void> {
  const text = await platform.clipboard.readText()
  if (text) pasteCanvasObjects(cell, [{ type: 'Text', eId: crypto.randomUUID(), text, ...at }])
}
