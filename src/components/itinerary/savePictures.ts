import { platform } from '@/api/platformAPI'
import type { ProgramStore } from '@/stores'
import type { ItineraryContent } from '@/types/itineraryDocuments'
import { suggested } from './saveItinerary'

/** The pane as a picture. The printed sheet has taken its place, so no button is shown for it. */
export const PNG_EXPORT_ENABLED: boolean = false

const nextFrame = () => new Promise(requestAnimationFrame)

/** Photographs the pane stretch by stretch, since one capture holds only what the window shows. */
export async function savePictures(
  store: ProgramStore,
  content: HTMLElement,
  mode: ItineraryContent,
): Promise<void> {
  const area = content.parentElement!
  const { scrollTop } = area
  const { left, top, right, bottom } = area.getBoundingClientRect()
  const x = Math.max(0, Math.round(left))
  const y = Math.max(0, Math.round(top))
  const width = Math.round(Math.min(right, window.innerWidth) - x)
  const height = Math.round(Math.min(bottom, window.innerHeight) - y)
  if (width <= 0 || height <= 0) return
  const slices: { dataUrl: string; offset: number }[] = []
  area.scrollTop = 0
  const fullHeight = area.scrollHeight
  area.style.overflow = 'hidden'
  try {
    for (let offset = 0; offset < fullHeight; offset += height) {
      content.style.marginTop = `${-offset}px`
      await nextFrame()
      await nextFrame()
      const part = { x, y, width, height: Math.min(height, fullHeight - offset) }
      const dataUrl = await platform.window.capturePage(part)
      if (dataUrl) slices.push({ dataUrl, offset })
    }
  } finally {
    content.style.marginTop = ''
    area.style.overflow = ''
    area.scrollTop = scrollTop
  }
  if (slices.length)
    platform.ipc.send('save-itinerary-png', {
      ...suggested(store, mode, 'png'),
      slices,
      cssWidth: width,
      fullHeight,
    })
}
