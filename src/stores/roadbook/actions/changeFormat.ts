import { toast } from '@/components/shell/toasts'
import { t } from '@/configs/i18nPage'
import { FORMAT_LABELS, isFormat } from '@/model/formats'
import type { Format } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { tellItinerary } from '@/stores/itinerary'
import { underLoader } from '@/stores/underLoader'
import { reportFormatChanged } from '@/utils/usage/analytics'
import { applyFormatChange } from '@/utils/route/formatChange/formatChange'
import { recalculate } from '../recalculate'

function convert(store: ProgramStore, format: Format): void {
  const { roadbook: state, view } = store.state
  const route = state.roadbook
  const { waypoints, current_style } = route
  try {
    const { from } = applyFormatChange(route, format)
    route.current_style = format
    recalculate(store)
    reportFormatChanged(from, format)
  } catch (error) {
    Object.assign(route, { waypoints, current_style })
    throw error
  }
  // The roll is a cross-country page.
  if (format === 'road_rally' && view.pdfPageSize === 'Roll') view.pdfPageSize = 'A5'
  state.commandHistory.reset(state, view)
  tellItinerary(store, 'itinerary/clear')
  state.needsSave = true
}

/** Turns the open roadbook into one of another format. There is no undo, but the way back is the same. */
export async function changeFormat(store: ProgramStore, format: Format): Promise<void> {
  if (!isFormat(format) || store.state.roadbook.roadbook.current_style === format) return
  await underLoader(store, t('Changing roadbook format...'), async () => {
    try {
      convert(store, format)
      toast.success(
        t('Roadbook format changed to {{format}}. Save to keep it.', { format: t(FORMAT_LABELS[format]) }),
      )
    } catch (error) {
      console.error('[format] changing the roadbook format failed:', error)
      toast.error(t('Could not change the roadbook format.'))
    }
  })
}
