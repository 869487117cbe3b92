import { platform, type Bytes } from '@/api/platformAPI'
import type { KmzArtwork } from '@/serializers/kmz/images'
import { etMarkerCard, sideBySide, svgToPng } from '@/utils/pictures/canvas/mapPins'

/** A picture that fails is left out: the place on the map counts more. */
async function orNone(what: string, picture: Promise<Bytes | null>): Promise<Bytes | null> {
  const found = await picture.catch((error: unknown) => {
    console.warn(`[KMZ] ${what}:`, error)
    return null
  })
  if (!found) console.warn(`[KMZ] No picture of ${what}`)
  return found
}

/** The program's icons; drawn ones become pictures once in a page's life. */
const icons = new Map<string, Promise<Bytes | null>>()

async function readIcon(id: string): Promise<Bytes | null> {
  const png = await platform.app.readResourceBuffer('icons', `${id}.png`)
  if (png) return png
  const svg = await platform.app.readResource('icons', `${id}.svg`)
  return svg ? svgToPng(svg) : null
}

export const kmzArtwork: KmzArtwork = {
  icon(id) {
    let icon = icons.get(id)
    if (!icon) icons.set(id, (icon = orNone(`the icon ${id}`, readIcon(id))))
    return icon
  },
  safetyIcon: (fileName) =>
    orNone(`the marker ${fileName}`, platform.app.readResourceBuffer('safety-icons', fileName)),
  sideBySide: (pictures) => orNone('icons side by side', sideBySide(pictures)),
  etCard: (card, icon) => orNone('a distance marker', etMarkerCard(card, icon)),
}
