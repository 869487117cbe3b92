/*
 * Turns the roadbooks of other programs into the program's own `Route`. Each reader passes its
 * text or parsed data to a converter, then wraps the route with a summary of the import, worded
 * for the user. Most of the work lies in the RiverNotes workspace, whose sections are separate
 * files: they are read in order and then joined into one route. Failures are thrown, so a caller
 * gets a whole result or none.
 */
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { organizerSuite } from '@/configs/organizerSuite'
import type { Route } from '@/model/types'
import {
  deserializeWithSummary as readSection,
  type ImportedRoadbook,
} from '@/serializers/rivernotes/deserialize'
import { summaryToastMessage } from '@/serializers/rivernotes/importSummary'
import { deserializeWorkspaceWithSummary, parseWorkspace } from '@/serializers/rivernotes/workspace'
import { deserializeWithSummary as readTulipApp } from '@/serializers/tulipApp/deserialize'
import { summaryText } from '@/serializers/tulipApp/importSummary'
import { UnreadableSection } from '@/utils/files/openFailure'
import type { ReadRoadbook } from './readRoadbook'

/**
 * `skipped` is 0 because these converters tell about their losses in the summary instead.
 */
const told = (route: Route, software: string, summary: string): ReadRoadbook => ({
  route,
  skipped: 0,
  importWarning: { software, summary },
})

export function ofTulipApp(text: string): ReadRoadbook {
  const { route, summary } = readTulipApp(text)
  console.log('[tulip import] summary:', summary)
  return told(route, 'Tulip', summaryText(summary, t))
}

const fromRiverNotes = ({ route, summary }: ImportedRoadbook) =>
  told(route, 'RiverNotes 2', summaryToastMessage(summary, t))

export const ofRiverNotes = (text: string): ReadRoadbook => fromRiverNotes(readSection(text, new DOMParser()))

/** Its converter comes with the organiser suite. */
export async function ofFiaDataset(dataset: unknown): Promise<ReadRoadbook> {
  // Checked before the imports, so the converter is not loaded where it may not be used.
  if (!organizerSuite) throw new Error(t('FIA Rally Dataset files are not supported in this version'))
  const { datasetToRoute } = await import('@/fiaDataset/datasetToRoute')
  const { summaryText } = await import('@/fiaDataset/importSummary')
  const { route, summary } = datasetToRoute(dataset)
  console.log('[fia import] summary:', summary)
  return told(route, 'FIA Rally Dataset', summaryText(summary, t))
}

/** A workspace names the files of its sections, which lie in its own folder. */
export async function ofRiverNotesWorkspace(
  text: string,
  path: string,
  readText: (path: string) => Promise<string>,
): Promise<ReadRoadbook> {
  // One parser serves the workspace and all its sections.
  const parser = new DOMParser()
  const { title, sectionFileNames } = parseWorkspace(text, parser)
  const folder = platform.fileSystem.dirname(path)
  const sections: { name: string; xml: string }[] = []
  // One after another, in the order that the workspace names them. The first section that fails
  // ends the import.
  for (const name of sectionFileNames) {
    try {
      sections.push({ name, xml: await readText(platform.fileSystem.joinPath(folder, ...stepsWithin(name))) })
    } catch (error) {
      // The cause goes to the console, while the caller learns the section's name. A name refused
      // by `stepsWithin` ends up here too, as it is called inside the `try`.
      console.error('[RiverNotes import] unreadable workspace section:', error)
      throw new UnreadableSection(name)
    }
  }
  // Started after the files are read, so the figure covers the conversion alone.
  const start = performance.now()
  const read = fromRiverNotes(deserializeWorkspaceWithSummary(sections, title, parser))
  console.log(`[RiverNotes import] workspace deserialized in ${Math.round(performance.now() - start)}ms`)
  return read
}

/** The way to a file within a folder; a name that leads out of it is an error. */
function stepsWithin(name: string): string[] {
  // Both separators count, whatever the platform: "day1\a.xml" and "day1/a.xml" give the same two
  // steps.
  const steps = name.split(/[\\/]/)
  // "/a.xml" fails by its empty first step, "../a.xml" by a step of dots alone, "C:\a.xml" by the
  // colon. "a..b.xml" passes, since its dots are not the whole step.
  if (steps.some((step) => !step || /^\.+$|:/.test(step)))
    throw new Error(`"${name}" lies outside the workspace's folder`)
  return steps
}
