import type { FabricObject } from 'fabric'
import type { LayeredElement } from '@/model/elements'
import { mayLoad } from '@/stores/webPictures'
import { notesPlaces } from '@/utils/drawing/notesLayout/notesPlaces'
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
  const places = notesPlaces(scene)
  const shown = scene.elements.map((element) => places.icons.get(element.eId) ?? element)
  const layers: Layer[] = shown.map((element) => ({
    key: element.eId,
    element,
    inputs: inputsOf(element, scene),
    render: () => renderElement(element, scene),
  }))
  if (kind !== 'notes') return layers
  if (sign && places.sign) {
    const place = places.sign
    const inputs = [sign, place]
    layers.unshift({ key: 'sign picture', inputs, render: () => renderSignPicture(sign, place) })
    layers.push({ key: SIGN, inputs, render: () => renderSign(sign, place) })
  }
  if (backgroundImageUrl && mayLoad(backgroundImageUrl))
    layers.unshift({
      key: 'background',
      inputs: [backgroundImageUrl, size],
      render: () => renderBackground(backgroundImageUrl, size),
    })
  return layers
}
