import type { FabricObject } from 'fabric'
import type { LayeredElement } from '../../../model/elements'
import type { Scene } from '../scene'
import { inputsOf, renderElement } from './renderer'
import { renderBackground, renderSign, renderSignPicture } from './surroundings'

/** One part of a cell's drawing that is rendered as a whole. */
export interface Layer {
  /** The `eId` of an element, or a name of its own. */
  key: string
  element?: LayeredElement
  /** What the result depends on: the layer is rendered again when one of these differs. */
  inputs: unknown[]
  render(): Promise<FabricObject[]>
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
    render: () => renderElement(element, scene),
  }))
  if (kind !== 'notes') return layers
  if (sign) {
    layers.unshift({ key: 'sign picture', inputs: [sign, size], render: () => renderSignPicture(sign, size) })
    layers.push({ key: SIGN, inputs: [sign, size], render: () => renderSign(sign, size) })
  }
  if (backgroundImageUrl)
    layers.unshift({
      key: 'background',
      inputs: [backgroundImageUrl, size],
      render: () => renderBackground(backgroundImageUrl, size),
    })
  return layers
}
