/*
 * Answers the page's events for exporting and publishing the safety plan. Each request passes
 * through `withSafetyPlanDocument`, which lets one run at a time, has `gather` take the pictures
 * and build the document, and then hands it to the caller's output step. That step loads the PDF
 * and sealing code on demand and writes a file or uploads. Failures of either stage end in one
 * catch, which logs without the password and shows a toast.
 */
import { onScopeDispose } from 'vue'
import type { MapContext } from '@/components/map/context'
import type { MapCapture } from '@/components/safety/map/frames/capture'
import { t } from '@/configs/i18nPage'
import { emitter, type PageEvents } from '@/emitter'
import { isNative } from '@/model/fileKinds'
import type { Route } from '@/model/types'
import { ensureItineraryRows } from '@/stores/itinerary/rows'
import { writeFilePromise } from '@/stores/roadbook/files/writeFilePromise'
import { underLoader } from '@/stores/underLoader'
import { toast } from '@/toasts'
import { stageFacts } from '@/utils/itinerary/stageFacts'
import { buildSafetyPlanDocument } from '@/utils/safetyPlan/document/buildSafetyPlanDocument'
import type { SafetyPlanDocument } from '@/utils/safetyPlan/document/types'

type PdfRequest = PageEvents['safety-plan-export'][0]
type PublishRequest = PageEvents['safety-plan-publish'][0]

function writePlan(path: string, bytes: Uint8Array<ArrayBuffer>): Promise<void> {
  // Thrown at once and not as a rejected promise; both callers are inside async functions, so it
  // still ends in the catch of `withSafetyPlanDocument`.
  if (isNative(path)) throw new Error('A roadbook has this name')
  return writeFilePromise(path, bytes)
}

/** The event's ID is the plan's password, and the name of its file: a failure may quote it. */
function withoutPassword(error: unknown, password: string): string {
  const text = error instanceof Error ? (error.stack ?? error.message) : String(error)
  // The password is to match letter for letter, so signs with a meaning in patterns are escaped:
  // `a.b` becomes `a\.b` and does not match `axb`.
  const letters = password.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
  // Upper and lower case count as the same, as a path may spell the ID differently. An empty
  // password must skip the replacement: an empty pattern matches between all letters and would
  // turn `abc` into `…a…b…c…`.
  return letters ? text.replace(new RegExp(letters, 'gi'), '…') : text
}

/** Writes and publishes the safety plan, whose pictures only the open map can give. */
export function followPlanExports({ store }: MapContext, pictures: MapCapture): void {
  const say = (text: string) => store.commit('setLoaderText', text)
  // Shared by the PDF export and publishing, since both need the same map.
  let isExporting = false

  async function gather(route: Route): Promise<SafetyPlanDocument> {
    const stage = stageFacts(route, await ensureItineraryRows(store, { immediate: true }))
    // Needed for nothing else, and large.
    const { planDependencies } = await import('./planDependencies')
    const tellProgress = (n: number, total: number) =>
      say(t('Capturing post {{n}} of {{total}}...', { n, total }))
    // One session around all posts, so that `capture` does not bring the organiser's view back
    // after each picture. The `finally` ends it on failure too, and is awaited, so the camera is
    // back before any output starts.
    pictures.beginCaptureSession()
    try {
      const deps = planDependencies(stage, pictures, tellProgress)
      return await buildSafetyPlanDocument(route, deps)
    } finally {
      await pictures.endCaptureSession()
    }
  }

  /** Two at a time would fight for the one map. Tells whether the output ran to its end. */
  async function withSafetyPlanDocument(
    password: string,
    output: (route: Route, plan: SafetyPlanDocument) => Promise<void>,
  ): Promise<boolean> {
    if (isExporting) {
      toast.error(t('The safety plan is being exported already.'))
      return false
    }
    // Set before the first `await`, so a request that arrives right after this one already finds
    // it.
    isExporting = true
    try {
      emitter.emit('store-typing')
      const route = store.state.roadbook.roadbook
      // The output starts only when `gather` is through, and both get the same `route`, read once
      // above.
      await underLoader(store, t('Preparing safety plan...'), async () => output(route, await gather(route)))
      return true
    } catch (error) {
      console.error('[safety] export failed:', withoutPassword(error, password))
      toast.error(t('Export Failed.'))
      return false
    } finally {
      // Also after a failure; otherwise every later export would be refused.
      isExporting = false
    }
  }

  async function exportPdf({ filePath, pageSize }: PdfRequest): Promise<void> {
    if (!filePath) return
    const isWritten = await withSafetyPlanDocument('', async (_, plan) => {
      say(t('Writing PDF...'))
      const { planPdf } = await import('./planOutputs')
      await writePlan(filePath, (await planPdf(plan, pageSize)).bytes)
    })
    if (isWritten) toast.success(t('Safety Plan Saved.'))
    // Sent after success, failure and refusal alike; only the toast depends on the result.
    emitter.emit('safety-plan-exported', filePath)
  }

  async function publish(request: PublishRequest): Promise<void> {
    const { password, pageSize, includeTrack } = request
    if (!password) return
    const isDone = await withSafetyPlanDocument(password, async (route, plan) => {
      say(t('Writing PDF...'))
      const { planPdf, sealedPlan } = await import('./planOutputs')
      const pdf = await planPdf(plan, pageSize)
      say(t('Sealing the safety plan...'))
      const sealed = await sealedPlan(route, plan, { pdf, password, includeTrack })
      // A request has either a `filePath` or an `upload`; the file ends here, and the rest is for
      // the upload.
      if ('filePath' in request) return writePlan(request.filePath, sealed)
      say(t('Uploading the safety plan...'))
      // Tells its user itself how it went.
      await store.dispatch('uploadSafetyPlanBundle', { sealed, eventCode: request.upload.eventCode })
    })
    if (isDone && 'filePath' in request) toast.success(t('Safety Plan Saved.'))
  }

  // `emitter.on` gives back the way to stop listening, which runs when the map's scope ends.
  onScopeDispose(emitter.on('safety-print', () => void store.dispatch('exportSafetyPlanPdf')))
  onScopeDispose(emitter.on('safety-plan-export', (request) => void exportPdf(request)))
  onScopeDispose(emitter.on('safety-plan-publish', (request) => void publish(request)))
}
