/*
 * Exports the open roadbook as an FIA dataset, in two steps with a dialog between them. The first
 * step opens the dialog, filled in from the roadbook. The second checks the answers, stores them
 * with the roadbook, builds the dataset under the loader and hands the finished contents to
 * `exportFile`. Because storing comes before building, the answers outlast a failed build or a
 * cancelled file dialog. The converter and the time zones are imported when they are first needed.
 */
import { t } from '@/configs/i18nPage'
import { organizerSuite } from '@/configs/organizerSuite'
import { emitter } from '@/emitter'
import { detailsFromRoadbook, missingDetails } from '@/fiaDataset/eventDetails'
import type { FiaExport } from '@/fiaDataset/exportRoadbook'
import { readableSize } from '@/fiaDataset/size'
import { FILE_KINDS } from '@/model/fileKinds'
import type { FiaEventDetails } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { ensureItineraryRows } from '@/stores/itinerary/rows'
import { underLoader } from '@/stores/underLoader'
import { toast } from '@/toasts'
import { reasonOf } from '@/utils/data/reasonOf'
import { safeFileName } from '@/utils/files/fileNames'
import { exportFile } from './exporting'

/** Asks for what a dataset needs and no roadbook holds; the dialog then runs `writeFiaDataset`. */
export async function exportFiaDatasetAs(store: ProgramStore): Promise<void> {
  const route = store.state.roadbook.roadbook
  if (!route.waypoints.length) return void toast.error(t('Open a Roadbook First.'))
  // The map of all time zones is large.
  const { eventZone } = await import('@/utils/itinerary/itineraryDocument')
  store.commit('openFiaExportModal', detailsFromRoadbook(route, eventZone(route)))
}

/** Writes the open roadbook as an FIA dataset. The event's details stay with the roadbook. */
export async function writeFiaDataset(store: ProgramStore, details: FiaEventDetails): Promise<void> {
  if (!organizerSuite) return
  const missing = missingDetails(details)
  if (missing.length) {
    toast.error(`${t('FIA Dataset Needs')}: ${missing.join(', ')}`)
    return
  }
  emitter.emit('store-typing')
  // The event's id makes those of everything in the dataset.
  const completed = { ...details, eventId: details.eventId || crypto.randomUUID() }
  // Has to come before the build. The id is now in the roadbook, so the next export passes it in
  // again and the dataset keeps its identity.
  store.commit('updateRoadbookMetadata', { fiaEventDetails: completed })

  // A failed build has shown its own notice and rejects here, so no file dialog follows it.
  const { fileName, contents, ...built } = await build(store, completed)
  await exportFile(store, {
    success: successText(built),
    noticeStays: built.summary.publishable ? 6000 : Infinity,
    failure: t('Failed to Export FIA Dataset'),
    filter: FILE_KINDS.fia,
    fileName: safeFileName(fileName),
    write() {
      const { dataset: _, ...report } = built.report
      console.warn('[fia export] findings:', built.summary.findings, 'report:', report)
      return contents
    },
  })
}

async function build(store: ProgramStore, details: FiaEventDetails): Promise<FiaExport> {
  try {
    return await underLoader(store, t('Exporting...'), async () => {
      const { fiaExportFromRoadbook } = await import('@/fiaDataset/exportRoadbook')
      // The rows may not exist while nobody has opened the itinerary, and the due times come from
      // them. The roadbook is read after this wait, as it stands then.
      const itineraryRows = await ensureItineraryRows(store)
      return fiaExportFromRoadbook(store.state.roadbook.roadbook, details, { itineraryRows })
    })
  } catch (error) {
    console.error('[fia export] could not build', error)
    toast.error(`${t('FIA Dataset Could Not Be Built')}: ${reasonOf(error)}`)
    // Thrown on because there is no dataset to return; the dispatch then rejects as well.
    throw error
  }
}

/** The console has them all. */
const MUST_FIX_LISTED = 3

/** What must be fixed stands in the notice, which then stays until it is closed. */
function successText({ bytes, summary }: Pick<FiaExport, 'bytes' | 'summary'>): string {
  const of = (severity: string) => summary.findings.filter((finding) => finding.severity === severity)
  // The first holds messages, the second whole findings, of which just the number is told.
  const [mustFix, toCheck] = [of('must-fix').map(({ message }) => message), of('check')]
  // Of five messages the first three are listed, then "…"; the count in the notice still says 5.
  const listed = [...mustFix.slice(0, MUST_FIX_LISTED), ...(mustFix.length > MUST_FIX_LISTED ? ['…'] : [])]
  // A count of zero makes its part 0, which the filter drops together with its separator.
  return [
    t('FIA Dataset Exported Successfully'),
    readableSize(bytes),
    toCheck.length && `${toCheck.length} ${t('To Check')}`,
    mustFix.length && `${mustFix.length} ${t('Must-Fix')}: ${listed.join(' ')}`,
  ]
    .filter(Boolean)
    .join(' · ')
}
