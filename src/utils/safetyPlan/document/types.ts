import type { SafetyCategory } from '@/model/safety/types'
import type { Units, Waypoint } from '@/model/types'
import type { PdfWriter } from '@/utils/pdf/pdfWriter'
import type { RowPlace } from '@/utils/print/pageLayout'
import type { FormattedDistances } from '@/utils/route/trackDistance/formatDistances'
import type { Callout, CaptureResult, CaptureWish } from '../capture'
import type { SafetyPlanContext } from '../context'
import type { Bounds } from '../frames'

/** All that the safety plan prints, gathered before anything is drawn. */
export interface SafetyPlanDocument {
  title: string
  /** "12.34 km". */
  stageLength: string
  units: Units
  /** "YYYY-MM-DD". */
  generatedAt: string
  posts: SafetyPlanPage[]
  assets: PlanAssets
}

/** Writes a roadbook row and gives the height that it took. */
export type RowDrawing = (pdf: PdfWriter, place: RowPlace) => Promise<number>

/** The page of a post. Pictures are data URLs. */
export interface SafetyPlanPage {
  /** Of the post's waypoint in the route. */
  index: number
  /** Among the printed posts, from 1. */
  ordinal: number
  postNumber: string
  postName: string
  stageText: string
  stageName: string
  distances: FormattedDistances
  approachSpeed: string
  spectators: string
  marshals: number
  radio: string
  /** Bars from 0 (not stated) to 4. */
  signal: number
  dataType: string
  context: SafetyPlanContext
  lat: number
  lon: number
  /** Lines of text. */
  coordText: string
  elevation: string
  notes: string
  areaDetails: SpectatorAreaBlock[]
  marshalRoster: MarshalRosterLine[]
  mapImage: string | null
  callouts: Callout[]
  /** The ground of the map. */
  bounds: Bounds
  frameSource: 'manual' | 'auto'
  /** The row's drawings, for when the row itself cannot be drawn. */
  tulipSvg: string | null
  notesSvg: string | null
  renderRow?: RowDrawing
  coveredRows: RowDrawing[]
  /** Positions of the waypoints that belong to the post too. */
  coveredIndices: number[]
  /** "TC3 + WP 12"; empty where the post stands for itself. */
  coversText: string
  organizerNote: string
  qrImage: string | null
  legend: LegendRow[]
  summary: SafetyItemSummary
}

interface NamedCount {
  key: string
  name: string
  count: number
}

export type LegendRow = NamedCount &
  (
    | { kind: 'icon'; iconId?: string; iconSrc?: string; iconImage?: string | null }
    | { kind: 'roadbook-icon'; iconSrc?: string }
    | { kind: 'zone'; fill: string; stroke: string }
    | { kind: 'tape'; color: string; secondaryColor: string; dash: readonly [number, number] }
    | { kind: 'label' }
  )

export type LegendKind = LegendRow['kind']

export interface SafetyItemSummary {
  total: number
  markers: number
  zones: number
  tapes: number
  labels: number
}

export interface MarshalRosterLine {
  role: string
  rank: number
  name: string
  callSign: string
  phone: string
  whatsapp: string
  email: string
}

export interface SpectatorAreaBlock {
  eId: string
  name: string
  lines: string[]
}

export interface AssetLine extends NamedCount {
  kind: LegendKind
  /** Of tape, all pieces together. */
  metres: number
  rank: number
}

export interface AssetGroup {
  category: SafetyCategory
  count: number
  lines: AssetLine[]
}

export interface AssetSummary {
  marshals: number
  count: number
  groups: AssetGroup[]
}

export interface PostAssets {
  postNumber: string
  postName: string
  assets: AssetSummary
  roster: MarshalRosterLine[]
}

export interface PlanAssets extends AssetSummary {
  posts: PostAssets[]
  /** Of the items that no post holds; null without any. */
  stage: AssetSummary | null
}

/** What the document needs of the running program. */
export interface SafetyPlanExportDeps {
  /** The post's map; what fails leaves the page without a picture. */
  capture(wish: CaptureWish): Promise<CaptureResult | null>
  contextFor(waypoint: Waypoint): SafetyPlanContext
  distancesFor(index: number): FormattedDistances
  controlLabel(waypoint: Waypoint): string
  coordText(waypoint: Waypoint): string
  /** A picture of the code that opens the position; null where no map service is named. */
  qr(waypoint: Waypoint): Promise<string | null>
  iconImage(iconSrc: string): Promise<string | null>
  elevationFor(waypoint: Waypoint): Promise<string>
  rowSvgs(waypoint: Waypoint): Promise<{ tulip: string; notes: string }>
  rowRenderer(waypoint: Waypoint): RowDrawing
  onProgress(done: number, all: number): void
}
