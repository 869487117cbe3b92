import type { Units } from '@/model/types'
import type { PaintedWord } from '@/utils/pdf/paintedFont'
import type { EventInfo, EventInfoTiming, ItineraryRow, ItineraryTotals } from './itinerary'

/** What the itinerary's documents show, gathered at one moment. Texts are printed as they stand. */
export interface ItineraryDocument {
  rows: readonly ItineraryRow[]
  totals: ItineraryTotals
  stageName: string
  /** Written out, such as "Saturday 7 March 2026". */
  stageDate: string
  sunrise: string
  sunset: string
  /** Names the band of an itinerary that is all one section; empty leaves that to its number. */
  sectionLabel: string
  /** Null where the route has nowhere to refuel. */
  longestRefuelDistance: number | null
  safetyCutOffHour: string
  /** A road rally's. */
  maxLatenessMinutes?: number
  carDueOffsetMinutes: number
  eventInfo: EventInfo
  stageStartTime: string
  units: Units | undefined
}

interface SuggestedFile {
  filepath: string
  /** Empty leaves the folder to the core. */
  dir: string
}

export interface ItineraryPdfPayload extends ItineraryDocument, SuggestedFile {
  paperSize: PaperSize
  /** A PNG or JPEG as a data URL; without one the program's banner heads the document. */
  headerImage: string | null
  /** False heads the itinerary with the first start of each class. */
  itineraryOnly?: boolean
  /** Words that no shipped typeface has the letters for, by their text; `bold` holds those in bold. */
  paintedWords?: Record<'regular' | 'bold', Record<string, PaintedWord>>
}

export interface FullItineraryPdfPayload extends ItineraryPdfPayload {
  calculatedTiming: EventInfoTiming
}

export interface ItineraryXlsxPayload extends ItineraryDocument, SuggestedFile {
  contentType: ItineraryContent
  calculatedTiming: EventInfoTiming
}

export interface ItineraryCsvPayload extends SuggestedFile {
  csvContent: string
}

/** Pictures of the pane, one stretch below the other. Lengths are the page's pixels. */
export interface ItineraryPngPayload extends SuggestedFile {
  slices: readonly { dataUrl: string; offset: number }[]
  /** Of what the window showed at a time. */
  cssWidth: number
  cssHeight: number
  fullHeight?: number
}

/** With the start sequence, or without. */
export type ItineraryContent = 'full' | 'itinerary-only'
export type PaperSize = 'A4' | 'A5' | 'LEGAL' | 'LETTER'
