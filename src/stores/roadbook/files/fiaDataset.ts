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
  if (route.waypoints.length) store.commit('openFiaExportModal', detailsFromRoadbook(route))
  else toast.error(t('Open a Roadbook First.'))
}

/** Writes the open roadbook as an FIA dataset. The event's details stay with the roadbook. */
export async function writeFiaDataset(store: ProgramStore, details: FiaEventDetails): Promise<void> {
  if (!organizerSuite || store.state.roadbook.saving) return
  const missing = missingDetails(details)
  if (missing.length) {
    toast.error(`${t('FIA Dataset Needs')}: ${missing.join(', ')}`)
    return
  }
  emitter.emit('store-typing')
  // The event's id makes those of everything in the dataset.
  const completed = { ...details, eventId: details.eventId || crypto.randomUUID() }
  store.commit('updateRoadbookMetadata', { fiaEventDetails: completed })

  const { fileName, contents, ...built } = await build(store, completed)
  await exportFile(store, {
    success: successText(built),
    noticeStays: 6000,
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
      const itineraryRows = await ensureItineraryRows(store)
      return fiaExportFromRoadbook(store.state.roadbook.roadbook, details, { itineraryRows })
    })
  } catch (error) {
    console.error('[fia export] could not build', error)
    toast.error(`${t('FIA Dataset Could Not Be Built')}: ${reasonOf(error)}`)
    throw error
  }
}

function successText({ bytes, summary }: Pick<FiaExport, 'bytes' | 'summary'>): string {
  const count = (severity: string) =>
    summary.findings.filter((finding) => finding.severity === severity).length
  const [mustFix, toCheck] = [count('must-fix'), count('check')]
  return [
    t('FIA Dataset Exported Successfully'),
    readableSize(bytes),
    mustFix && `${mustFix} ${t('Must-Fix')}`,
    toCheck && `${toCheck} ${t('To Check')}`,
  ]
    .filter(Boolean)
    .join(' · ')
}
