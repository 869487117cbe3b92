import type { FabricObject } from 'fabric'
import type { ElementKind, LayeredElement } from '@/model/elements'
import { beginPhase } from '@/utils/usage/renderTiming'
import type { Scene } from '../scene'
import { renderArrow } from './arrow'
import { iconInputs, renderIcon } from './icon'
import { renderLine } from './line'
import { renderRoad, renderTrack } from './roads'
import { renderText, textInputs } from './text'

/** How one kind of element gets onto a canvas. */
interface Renderer<E> {
  /** What the result depends on: the element is rendered again when one of these differs. */
  inputs(element: E, scene: Scene): unknown[]
  /** New objects for the element, the lowest first. */
  render(element: E, scene: Scene): FabricObject[] | Promise<FabricObject[]>
}

type Renderers = { [K in ElementKind]: Renderer<Extract<LayeredElement, { type: K }>> }

const renderers: Renderers = {
  Track: { inputs: (track, { look }) => [track, look], render: renderTrack },
  Road: {
    inputs: (road, { track, look }) => [road, track?.roadOut.start, look.format],
    render: renderRoad,
  },
  Icon: { inputs: iconInputs, render: renderIcon },
  Text: { inputs: textInputs, render: renderText },
  Line: { inputs: (line) => [line], render: renderLine },
  ArrowDistance: { inputs: (arrow) => [arrow], render: renderArrow },
}

function rendererOf(element: LayeredElement): Renderer<LayeredElement> | undefined {
  return Object.hasOwn(renderers, element.type)
    ? (renderers[element.type] as Renderer<LayeredElement>)
    : undefined
}

export function inputsOf(element: LayeredElement, scene: Scene): unknown[] {
  try {
    return rendererOf(element)?.inputs(element, scene) ?? []
  } catch {
    // A stored field of a wrong kind: rendering tells of it.
    return [element]
  }
}

/**
 * The objects of an element. One that cannot be rendered is left out, so that the rest of the cell,
 * the print and the exports still come out.
 */
export async function renderElement(element: LayeredElement, scene: Scene): Promise<FabricObject[]> {
  const end = beginPhase(`element.${element.type}`)
  try {
    const objects = (await rendererOf(element)?.render(element, scene)) ?? []
    for (const object of objects) object.set({ eId: element.eId, kind: element.type })
    return objects
  } catch (error) {
    console.error(`[cell] ${element.type} left out of the drawing`, error)
    return []
  } finally {
    end()
  }
}
