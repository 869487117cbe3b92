/*
 * Turns a finished plan document into bytes, either as a PDF or as an encrypted bundle. The PDF
 * comes first, because `sealedPlan` takes the result of `planPdf` and packs it with the rest.
 */
import { platform } from '@/api/platformAPI'
import { documentInfo } from '@/components/print/generatePdf'
import { paintWord } from '@/components/print/paintWord'
import { readTypefaces } from '@/components/print/typefaces'
import type { Route } from '@/model/types'
import { PdfWriter } from '@/utils/pdf/pdfWriter'
import { buildSafetyPlanBundle } from '@/utils/safetyPlan/bundle/buildSafetyPlanBundle'
import { encryptBundle } from '@/utils/safetyPlan/bundle/encryptBundle'
import type { SafetyPlanDocument } from '@/utils/safetyPlan/document/types'
import { renderSafetyPlan, type PlanPdf } from '@/utils/safetyPlan/pdf/renderSafetyPlan'
import type { PlanPageSize } from '@/utils/safetyPlan/pdf/sheet'
import { safetyIconSvg } from './planDependencies'

/** The plan on paper. */
export async function planPdf(plan: SafetyPlanDocument, pageSize: PlanPageSize): Promise<PlanPdf> {
  const info = documentInfo(`${plan.title} – Safety Plan`)
  // Each call gets a writer of its own, so nothing of one PDF is carried into the next.
  return renderSafetyPlan(new PdfWriter(await readTypefaces(), info, paintWord), plan, pageSize)
}

export interface SealedPlanOptions {
  /**
   * The whole result and not just its bytes, as the bundle builder takes it in this form.
   */
  pdf: PlanPdf
  password: string
  includeTrack: boolean
}

/** The plan for the crew's viewer. Sealed here, since the core packs it without knowing the password. */
export async function sealedPlan(
  route: Route,
  plan: SafetyPlanDocument,
  { pdf, password, includeTrack }: SealedPlanOptions,
): Promise<Uint8Array<ArrayBuffer>> {
  const entries = await buildSafetyPlanBundle(route, plan, { pdf, includeTrack, iconSvg: safetyIconSvg })
  // The order matters: the entries are packed first and the finished archive is encrypted as one
  // piece, so the password goes to `encryptBundle` alone.
  return encryptBundle(await platform.zip.createKmz(entries), password)
}
