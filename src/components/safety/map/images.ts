import type { MapContext } from '@/components/map/context'
import { catalogue } from '@/model/icons/catalogue'
import { findSafetyIconById } from '@/model/safety/safetyIcons'
import { SELECTION_FRAME_IMAGE } from './safetyLayers'

/** Twice the size at which icons stand on the map. */
const ICON_IMAGE_PX = 64

function drawImage(draw: (canvas: OffscreenCanvasRenderingContext2D) => void): ImageData {
  const canvas = new OffscreenCanvas(ICON_IMAGE_PX, ICON_IMAGE_PX).getContext('2d')!
  draw(canvas)
  return canvas.getImageData(0, 0, ICON_IMAGE_PX, ICON_IMAGE_PX)
}

/** The program's picture that a layer asks for. Addresses that a roadbook stores are never loaded. */
function addressOf(image: string): string | undefined {
  const [, kind, id = ''] = /^(safety|roadbook)-(.+)$/.exec(image) ?? []
  if (kind === 'safety') return findSafetyIconById(id)?.src
  return kind === 'roadbook' ? catalogue.findById(id)?.src : undefined
}

async function load(address: string): Promise<ImageData> {
  const picture = new Image(ICON_IMAGE_PX, ICON_IMAGE_PX)
  picture.src = address
  await picture.decode()
  return drawImage((canvas) => canvas.drawImage(picture, 0, 0, ICON_IMAGE_PX, ICON_IMAGE_PX))
}

/** Gives the map the pictures of the safety plan, each when the first item needs it. */
export function safetyImages(context: MapContext): void {
  const { map } = context
  const frame = drawImage((canvas) => {
    canvas.strokeStyle = '#cc0000'
    canvas.lineWidth = 4
    canvas.strokeRect(4, 4, 56, 56)
  })
  context.onStyle(() => {
    if (!map.hasImage(SELECTION_FRAME_IMAGE)) map.addImage(SELECTION_FRAME_IMAGE, frame)
  })

  map.setMissingStyleImageResolver(async (id) => {
    const address = addressOf(id)
    if (!address) return
    try {
      const image = await load(address)
      if (!map.hasImage(id)) map.addImage(id, image)
    } catch (error) {
      console.warn('[safety] icon image failed to load', id, error)
    }
  })
}
