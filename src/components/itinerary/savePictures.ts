import { platform } from '@/api/platformAPI'
import type { ProgramStore } from '@/stores'
import type { ItineraryContent } from '@/types/itineraryDocuments'
import { suggested } from './saveItinerary'

/** The pane as a picture. The printed sheet has taken its place, so no button is shown for it. */
export const PNG_EXPORT_ENABLED: boolean = false

const nextFrame = () => new Promise(requestAnimationFrame)

/** Photographs the pane without its buttons, stretch by stretch: one capture holds what the window shows. */
export async function savePictures(
  store: ProgramStore,
  content: HTMLElement,
  mode: ItineraryContent,
): Promise<void> {
  const area = content.parentElement!
  const buttons = content.querySelector('footer')!
  const { scrollTop } = area
  const slices: { dataUrl: string; offset: number }[] = []
  try {
    buttons.style.display = 'none'
    area.style.overflow = 'hidden'
    area.scrollTop = 0
    await nextFrame()
    await nextFrame()
    const part = shownPart(content, area)
    if (part.width <= 0 || part.height <= 0) return
    const fullHeight = area.scrollHeight
    for (let offset = 0; offset < fullHeight; offset += part.height) {
      // Scrolled, its headings would stay in sight.
      content.style.transform = `translateY(${-offset}px)`
      await nextFrame()
      await nextFrame()
      const dataUrl = await platform.window.capturePage(part)
      if (dataUrl) slices.push({ dataUrl, offset })
    }
    if (slices.length)
      platform.ipc.send('save-itinerary-png', {
        ...suggested(store, mode, 'png'),
        slices,
        cssWidth: part.width,
        cssHeight: part.height,
        fullHeight,
      })
  } finally {
    buttons.style.display = ''
    content.style.transform = ''
    area.style.overflow = ''
    area.scrollTop = scrollTop
  }
}

/** In whole pixels. The corners of the pane are round, so its edges at the sides stay out. */
function shownPart(content: HTMLElement, area: HTMLElement) {
  const { left, right } = content.getBoundingClientRect()
  const { top, bottom } = area.getBoundingClientRect()
  const x = Math.max(0, Math.round(left))
  const y = Math.max(0, Math.round(top))
  const width = Math.round(Math.min(right, window.innerWidth) - x)
  const height = Math.round(Math.min(bottom, window.innerHeight) - y)
  return { x, y, width, height }
}
