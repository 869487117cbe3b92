/*
 * Converts the open roadbook to another format behind a loader. The route is rewritten first;
 * usage reporting, the page size and the itinerary follow only when that has succeeded, because an
 * error leaves convert at once and ends in the toast.
 */
import { t } from '@/configs/i18nPage'
import { FORMAT_LABELS, isFormat } from '@/model/formats'
import type { Format } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { underLoader } from '@/stores/underLoader'
import { toast } from '@/toasts'
import { reportFormatChanged } from '@/services/usage/analytics'
import { applyFormatChange } from '@/utils/route/formatChange/formatChange'
import { untangleNotes } from '@/utils/route/formatChange/untangleNotes'
import { rewriteRoute } from '../rewriteRoute'

function convert(store: ProgramStore, format: Format): void {
  const { view, roadbook } = store.state
  // Read before the rewrite, which overwrites current_style.
  const from = roadbook.roadbook.current_style
  rewriteRoute(store, (route) => {
    // A shallow copy: it keeps the former current_style and waypoints array for untangleNotes,
    // while nested objects are still shared with the route.
    const before = { ...route }
    applyFormatChange(route, format)
    route.current_style = format
    route.waypoints = untangleNotes(route, before)
  })
  reportFormatChanged(from, format)
  // The roll is a cross-country page.
  if (format === 'road_rally' && view.pdfPageSize === 'Roll') view.pdfPageSize = 'A5'
  void store.dispatch('itinerary/clear')
}

/** Turns the open roadbook into one of another format. There is no undo, but the way back is the same. */
export async function changeFormat(store: ProgramStore, format: Format): Promise<void> {
  // An unknown format or the present one ends here, without loader or toast.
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
