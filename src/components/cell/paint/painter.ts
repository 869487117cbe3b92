import type { FabricObject } from 'fabric'
import type { ElementKind, LayeredElement } from '../../../model/elements'
import { beginPhase } from '../../../utils/renderTiming'
import type { Scene } from '../scene'
import { paintArrow } from './arrow'
import { iconInputs, paintIcon } from './icon'
import { paintLine } from './line'
import { paintRoad, paintTrack } from './roads'
import { paintText, textInputs } from './text'

/** How one kind of element gets onto a canvas. */
interface Painter<E> {
  /** What the result depends on: the element is painted again when one of these differs. */
  inputs(element: E, scene: Scene): unknown[]
  /** New objects for the element, the lowest first. */
  paint(element: E, scene: Scene): FabricObject[] | Promise<FabricObject[]>
}

type Painters = { [K in ElementKind]: Painter<Extract<LayeredElement, { type: K }>> }

const painters: Painters = {
  Track: { inputs: (track, { look }) => [track, look], paint: paintTrack },
  Road: {
    inputs: (road, { track, look }) => [road, track?.roadOut.start, look.format],
    paint: paintRoad,
  },
  Icon: { inputs: iconInputs, paint: paintIcon },
  Text: { inputs: textInputs, paint: paintText },
  Line: { inputs: (line) => [line], paint: paintLine },
  ArrowDistance: { inputs: (arrow) => [arrow], paint: paintArrow },
}

function painterOf(element: LayeredElement): Painter<LayeredElement> | undefined {
  return Object.hasOwn(painters, element.type)
    ? (painters[element.type] as Painter<LayeredElement>)
    : undefined
}

export function inputsOf(element: LayeredElement, scene: Scene): unknown[] {
  try {
    return painterOf(element)?.inputs(element, scene) ?? []
  } catch {
    // A stored field of a wrong kind: painting tells of it.
    return [element]
  }
}

/**
 * Paints an element. One that cannot be painted is left out, so that the rest of the cell, the print
 * and the exports still come out.
 */
export async function paintElement(element: LayeredElement, scene: Scene): Promise<FabricObject[]> {
  const end = beginPhase(`element.${element.type}`)
  try {
    const objects = (await painterOf(element)?.paint(element, scene)) ?? []
    for (const object of objects) object.set({ eId: element.eId, kind: element.type })
    return objects
  } catch (error) {
    console.error(`[cell] ${element.type} left out of the drawing`, error)
    return []
  } finally {
    end()
  }
}
