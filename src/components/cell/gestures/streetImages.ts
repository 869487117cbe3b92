import type { Waypoint } from '@/model/types'
import type { DrawingBase } from '../DrawingBase'

const PASTE = 'paste-street-image'

/** A picture taken in the street-level view becomes the notes' background. */
export function bindStreetImages(cell: DrawingBase): () => void {
  const onPasteStreetImage = (event: Event) => {
    const { image } = (event as CustomEvent<{ image?: string } | null>).detail ?? {}
    if (image) cell.edit((waypoint) => withBackground(waypoint, image))
    else console.warn('No image in paste-street-image event for Street View paste')
  }
  cell.container.addEventListener(PASTE, onPasteStreetImage)
  return () => cell.container.removeEventListener(PASTE, onPasteStreetImage)
}

/** The notes with another picture behind them, or none. */
export function withBackground(waypoint: Waypoint, backgroundImageUrl?: string): Waypoint {
  return { ...waypoint, notes: { ...waypoint.notes, backgroundImageUrl } }
}
