import { platform } from '@/api/platformAPI'
import { embeddedRaster, loadPicture } from '@/components/cell/pictures'
import { paintWord } from '@/components/print/paintWord'
import { itineraryCsv } from '@/serializers/itinerary/csv'
import type { ProgramStore } from '@/stores'
import type { ItineraryContent, ItineraryDocument, ItineraryPdfPayload } from '@/types/itineraryDocuments'
import { calculateEventInfoTiming, printedStartSequence } from '@/utils/itinerary/startSequence'
import { safeFileName } from '@/utils/files/fileNames'
import { bannerImage } from '@/utils/pictures/bannerImage'

/** A name for the file, in the folder that the user last chose or in that of the roadbook. */
export function suggested(
  { state }: ProgramStore,
  content: ItineraryContent,
  ending: 'pdf' | 'xlsx' | 'csv' | 'png',
  name = state.roadbook.roadbook.name || 'Itinerary',
) {
  const { filepath } = state.roadbook
  const start = content === 'full' ? 'Itinerary_full' : ending === 'png' ? 'Itinerary_table' : 'Itinerary'
  return {
    dir: state.view.lastOpenDir || (filepath && platform.fileSystem.dirname(filepath)),
    filepath: `${start}_${safeFileName(name).replace(/\s+/g, '_')}.${ending}`,
  }
}

/** In a form that a PDF takes; a picture that cannot be read leaves its place to the program's banner. */
async function headerImage({ state }: ProgramStore): Promise<string | null> {
  const address = bannerImage(state.roadbook.roadbook.settings.customHeaderImage)
  if (!address) return null
  try {
    return embeddedRaster(await loadPicture(address))
  } catch (error) {
    console.warn('[itinerary] the header image cannot be read', error)
    return null
  }
}

/** Letters that no typeface of the core may have: neither Latin, Greek and Cyrillic nor Hebrew and Arabic. */
const FOREIGN =
  /[^\u0000-\u06ff\u0750-\u077f\u1e00-\u206f\u20a0-\u20bf\u2100-\u214f\ufb50-\ufdff\ufe70-\ufeff]+/gu

function paintedWords(itinerary: ItineraryDocument): ItineraryPdfPayload['paintedWords'] {
  const { rows, eventInfo, stageName, sectionLabel, safetyCutOffHour } = itinerary
  const texts = [
    ...rows.flatMap((row) => [row.location, row.controlId, row.maxTime ?? '']),
    ...eventInfo.classes.map(({ name }) => name),
    ...[eventInfo.eventName, stageName, sectionLabel, safetyCutOffHour],
  ]
  const words = new Set(texts.flatMap((text) => text.match(FOREIGN) ?? []))
  if (!words.size) return undefined
  const paint = (bold: boolean) => Object.fromEntries([...words].map((word) => [word, paintWord(word, bold)]))
  return { regular: paint(false), bold: paint(true) }
}

/** Hands the itinerary as it is shown to the core, which asks for a file and writes it. */
export async function savePdf(
  store: ProgramStore,
  itinerary: ItineraryDocument,
  content: ItineraryContent,
): Promise<void> {
  const document: ItineraryPdfPayload = {
    ...itinerary,
    ...suggested(store, content, 'pdf'),
    paperSize: 'A4',
    headerImage: await headerImage(store),
    paintedWords: paintedWords(itinerary),
  }
  if (content === 'itinerary-only') return platform.ipc.send('save-itinerary-pdf', document)
  const sequence = printedStartSequence(itinerary.eventInfo, itinerary.stageStartTime)
  platform.ipc.send('save-itinerary-full-pdf', { ...document, ...sequence })
}

export function saveWorkbook(
  store: ProgramStore,
  itinerary: ItineraryDocument,
  contentType: ItineraryContent,
): void {
  platform.ipc.send('save-itinerary-xlsx', {
    ...itinerary,
    ...printedStartSequence(itinerary.eventInfo, itinerary.stageStartTime),
    ...suggested(store, contentType, 'xlsx'),
    contentType,
  })
}

export function saveCsv(store: ProgramStore, itinerary: ItineraryDocument, content: ItineraryContent): void {
  const timing =
    content === 'full' ? calculateEventInfoTiming(itinerary.eventInfo, itinerary.stageStartTime) : undefined
  platform.ipc.send('save-itinerary-csv', {
    ...suggested(store, content, 'csv', itinerary.stageName),
    csvContent: itineraryCsv(itinerary, timing),
  })
}
