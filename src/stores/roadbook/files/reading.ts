import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { underLoader } from '@/stores/underLoader'
import { closeToast, toast } from '@/toasts'
import { classifyOpenFailure, openFailureText } from '@/utils/files/openFailure'
import type { ReadRoadbook } from './readRoadbook'

/** Runs the work that reads a file under the loader; a failure is told, and rejects. */
export function whileReading<T>(store: ProgramStore, path: string, work: () => Promise<T>): Promise<T> {
  return underLoader(store, t('Loading...'), async () => {
    try {
      return await work()
    } catch (error) {
      console.error(`Error reading ${path}:`, error)
      toast.error(openFailureText(classifyOpenFailure(error, path), t))
      throw error
    }
  })
}

function missingParts({ skipped, unknownIcons, unreadPoints, unreadTracks, isCut }: ReadRoadbook): string[] {
  return [
    isCut && t('The file breaks off before its end. What stood behind that is missing.'),
    skipped && t('{{count}} damaged part(s) of the file could not be read.', { count: skipped }),
    unknownIcons &&
      t(
        "{{count}} icon(s) are unknown to this version: a question mark stands in their place, or a sign's text alone.",
        {
          count: unknownIcons,
        },
      ),
    unreadTracks?.length &&
      t('Only one track of the file was read. Left out: {{names}}', {
        names: unreadTracks.join(', '),
      }),
    // A recorder that was paused writes its track in parts.
    unreadPoints &&
      t('Only the first part of the track was read: {{count}} track point(s) were left out.', {
        count: unreadPoints,
      }),
  ].filter((text): text is string => Boolean(text))
}

/** Nobody should find out on the road. No notice outlasts the roadbook, and the warnings stand as long as it. */
export function tellWhatIsMissing(store: ProgramStore, read: ReadRoadbook): void {
  const notices = missingParts(read).map((text) => toast.warning(text))
  if (read.hasUnreadTexts)
    notices.push(
      toast.info(t('The names and notes of the waypoints were left out: a track brings only their places.')),
    )
  store.watch(
    ({ roadbook }) => roadbook.roadbook,
    () => {
      notices.forEach(closeToast)
      store.commit('hideImportWarning')
    },
    { once: true, flush: 'sync' },
  )
}
