import type { FabricObject } from 'fabric'
import type { LayeredElement } from '../../../model/elements'
import type { Scene } from '../scene'
import { inputsOf, paintElement } from './painter'
import { paintBackground, paintSignPicture, paintSignText } from './surroundings'

/** One part of a cell's drawing that is painted as a whole. */
export interface Layer {
  /** The `eId` of an element, or a name of its own. */
  key: string
  element?: LayeredElement
  /** What the result depends on: the layer is painted again when one of these differs. */
  inputs: unknown[]
  paint(): Promise<FabricObject[]>
}

export const SIGN = 'sign'

/** Everything that a cell shows, the lowest first. */
export function layersOf(scene: Scene): Layer[] {
  const { waypoint, kind, size } = scene
  const { backgroundImageUrl, sign } = waypoint.notes
  const layers: Layer[] = scene.elements.map((element) => ({
    key: element.eId,
    element,
    inputs: inputsOf(element, scene),
    paint: () => paintElement(element, scene),
  }))
  if (kind !== 'notes') return layers
  if (sign) {
    layers.unshift({ key: 'sign picture', inputs: [sign, size], paint: () => paintSignPicture(sign, size) })
    layers.push({ key: SIGN, inputs: [sign, size], paint: () => paintSignText(sign, size) })
  }
  if (backgroundImageUrl)
    layers.unshift({
      key: 'background',
      inputs: [backgroundImageUrl, size],
      paint: () => paintBackground(backgroundImageUrl, size),
    })
  return layers
}
