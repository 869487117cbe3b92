import { platform, type FileFilter } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { organizerSuite } from '@/configs/organizerSuite'
import { emitter } from '@/emitter'
import { FILE_KINDS } from '@/model/fileKinds'
import type { ProgramStore } from '@/stores'
import type { PlanPdfRequest, PlanWebRequest } from '@/stores/roadbook/types'
import { toast } from '@/toasts'
import { suggestFileName } from '@/utils/files/fileNames'
import { eventCodeProblem, normalizeEventCode } from '@/utils/safetyPlan/publication/eventCode'
import { askWhereToWrite } from '../files/dialogs'

const pageSizeOf = (size: string | undefined): 'A4' | 'Letter' => (size === 'Letter' ? 'Letter' : 'A4')

/** Opens the planner, whose map gives the pictures. False where there is nothing to plan, or no map. */
function openPlanner(store: ProgramStore): boolean {
  const { state } = store
  if (!organizerSuite || !state.roadbook.roadbook.waypoints.length) return false
  if (!state.view.geoSafetyModeActive) store.commit('setGeoSafetyModeActive', true)
  const isReady = emitter.isHeard('safety-plan-export')
  if (!isReady) toast.error(t('Open the Safety Planner First.'))
  return isReady
}

async function whereToWrite(store: ProgramStore, filter: FileFilter, name?: string) {
  const { filepath, roadbook } = store.state.roadbook
  const planName = `${roadbook.name || 'roadbook'} Safety Plan`
  const proposed = name ?? suggestFileName(filepath, planName, filter.extensions[0]!)
  const path = await askWhereToWrite(store, filter, 'lastExportDir', proposed)
  if (path) store.state.view.lastExportDir = platform.fileSystem.dirname(path)
  return path
}

export async function exportSafetyPlanPdf(store: ProgramStore, request: PlanPdfRequest = {}): Promise<void> {
  if (!openPlanner(store)) return
  const filePath = request.filePath ?? (await whereToWrite(store, FILE_KINDS.pdf))
  if (!filePath) return
  const pageSize = pageSizeOf(request.pageSize ?? store.state.view.pdfPageSize)
  emitter.emit('safety-plan-export', { filePath, pageSize })
}

/** Asks under which ID the plan is to be published; the dialog then runs `exportSafetyPlanWeb`. */
export async function publishSafetyPlan(store: ProgramStore): Promise<void> {
  if (!openPlanner(store)) return
  const { roadbook, view } = store.state
  const { name, current_style, safetyPlanWeb } = roadbook.roadbook
  const isOwn = (safetyPlanWeb?.title ?? name) === name
  store.commit('openSafetyPublishModal', {
    pageSize: pageSizeOf(view.pdfPageSize),
    includeTrack: current_style === 'road_rally',
    // A stage that was saved from another one must not take the place of that one's plan.
    eventCode: (isOwn && safetyPlanWeb?.eventCode) || '',
    published: safetyPlanWeb,
    name: name ?? '',
    canUpload: Boolean(view.user?.authentication_token),
  })
}

/** Seals the plan with a password, for a file or for the service, which knows it by the event's ID. */
export async function exportSafetyPlanWeb(store: ProgramStore, request: PlanWebRequest): Promise<void> {
  const { upload, includeTrack = false } = request
  const eventCode = normalizeEventCode(request.eventCode || upload?.eventCode)
  // A file that has a password needs no ID.
  const problem = eventCode || upload || !request.password ? eventCodeProblem(eventCode) : ''
  if (problem) return void toast.error(problem)
  if (!openPlanner(store)) return
  const password = request.password || eventCode
  const sealing = { pageSize: pageSizeOf(request.pageSize), password, includeTrack }
  if (upload) return emitter.emit('safety-plan-publish', { ...sealing, upload: { eventCode } })
  const { sealedPlan } = FILE_KINDS
  const name = eventCode ? `${eventCode}.${sealedPlan.extensions[0]}` : undefined
  const filePath = request.filePath ?? (await whereToWrite(store, sealedPlan, name))
  if (filePath) emitter.emit('safety-plan-publish', { ...sealing, filePath })
}
