import type { Route } from '@/model/types'
import { buildRoute } from './buildRoute'
import { emptySummary, type RiverNotesImportSummary } from './importSummary'
import { parseSection } from './section'
import type { XmlParser } from './xml'

export interface ImportedRoadbook {
  route: Route
  summary: RiverNotesImportSummary
}

/** Reads a section of RiverNotes 2 as a roadbook in the FIA Dakar format. */
export function deserializeWithSummary(xml: string, parser: XmlParser): ImportedRoadbook {
  const summary = emptySummary()
  return { route: buildRoute(parseSection(xml, parser), summary), summary }
}
