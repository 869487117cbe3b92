/*
 * Turns a mapping report into a ranked list of findings for the organiser and decides whether the
 * dataset can be published. Structure, references, stages without a route and file size are worked
 * out here from the dataset, while the other problems were recorded in the report beforehand. One
 * helper for each group turns its problems into findings; the lists are then joined, sorted by
 * weight and searched for anything that must be fixed. No state is kept between calls.
 */
import type { MappingReport } from './eventMapping'
import type { SafetyProblem } from './safetyPlan'
import { estimateGeometrySize } from './size'
import { stagesAwaitingRoute, validateReferences, validateStructure } from './validation'

/**
 * The place in the list is the weight, so a new severity or area has to be inserted where it
 * should sort, not simply appended.
 */
const SEVERITY_ORDER = ['must-fix', 'check', 'note'] as const
/** A gap in a safety plan comes before everything of the same weight. */
const AREA_ORDER = ['safety', 'schema', 'controls', 'routes', 'roadbook', 'size'] as const

type Severity = (typeof SEVERITY_ORDER)[number]
type Area = (typeof AREA_ORDER)[number]

/** Something that the organiser should know of an export. */
export interface ExportFinding {
  /**
   * Only must-fix holds back publishing; the other two inform.
   */
  severity: Severity
  area: Area
  /** How many things it covers. */
  count?: number
  message: string
}

export interface ExportSummary {
  findings: ExportFinding[]
  /** False while something must be fixed. */
  publishable: boolean
  geometry: { points: number; readable: string }
}

/**
 * Compared with the estimate, not with a written file. At 314 bytes for a point, before the
 * author's letters are added, 66,789 points are enough to pass it.
 */
const LARGE_FILE = 20 * 1024 * 1024
const NAMES_LISTED = 3

/**
 * A dataset without sections counts as 0 points.
 */
export const countPoints = ({ dataset }: Pick<MappingReport, 'dataset'>): number =>
  (dataset.sections ?? []).reduce((sum, { route }) => sum + route.geometry.points.length, 0)

/**
 * The factor keeps severities apart, because an area's index is at most 5 and there are 6 areas:
 * must-fix with size gives 5, check with safety gives 6, and note with size gives 17.
 */
const rank = ({ severity, area }: ExportFinding): number =>
  SEVERITY_ORDER.indexOf(severity) * AREA_ORDER.length + AREA_ORDER.indexOf(area)

/** What is assumed, missing or broken in a dataset, the gravest first. */
export function summariseExport(report: MappingReport): ExportSummary {
  const points = countPoints(report)
  // No options are passed, so this is the size of the compact form with the default actor as
  // author.
  const size = estimateGeometrySize(points)
  // The sort is stable, so findings of equal rank stay in the order in which their helper lists
  // them.
  const findings = [
    ...schemaFindings(report),
    ...safetyFindings(report),
    ...controlFindings(report),
    ...contentFindings(report),
    ...(size.bytes > LARGE_FILE ? [largeFile(size.readable)] : []),
  ].sort((a, b) => rank(a) - rank(b))
  return {
    findings,
    publishable: findings.every(({ severity }) => severity !== 'must-fix'),
    geometry: { points, readable: size.readable },
  }
}

const schemaFindings = ({ dataset }: MappingReport): ExportFinding[] =>
  [...validateStructure(dataset), ...validateReferences(dataset)].map((message) => ({
    severity: 'must-fix',
    area: 'schema',
    message,
  }))

function safetyFindings({ safetyProblems }: MappingReport): ExportFinding[] {
  const of = (kind: SafetyProblem['kind'], severity: Severity): ExportFinding[] =>
    safetyProblems
      .filter((problem) => problem.kind === kind)
      .map(({ message }) => ({ severity, area: 'safety', message }))
  // Only the number is used here. The single messages are dropped in favour of one counted
  // finding, which takes its severity from the call below.
  const count = of('unmapped-icon', 'check').length
  return [
    ...of('incomplete-area', 'must-fix'),
    ...of('no-track', 'must-fix'),
    ...of('off-track', 'check'),
    ...counted(
      'check',
      'safety',
      count,
      'safety item(s) have no FIA equivalent and are not in the dataset. They were reported rather than exported as something adjacent.',
    ),
  ]
}

const controlFindings = ({ controlAssumptions, controlProblems }: MappingReport): ExportFinding[] => [
  ...controlAssumptions.map(({ count, message }): ExportFinding => ({
    severity: 'check',
    area: 'controls',
    count,
    message,
  })),
  ...controlProblems.map(({ kind, message }): ExportFinding => ({
    severity: kind === 'unmapped-zone' ? 'check' : 'note',
    area: 'controls',
    message,
  })),
]

function contentFindings(report: MappingReport): ExportFinding[] {
  const waiting = stagesAwaitingRoute(report.dataset)
  // With five stages waiting, the text holds the first three names and then an ellipsis; with
  // exactly three it holds all of them and no ellipsis. With none it is empty, and the finding it
  // belongs to is left out.
  const names = waiting.slice(0, NAMES_LISTED).join(', ') + (waiting.length > NAMES_LISTED ? ', …' : '')
  return [
    ...counted(
      'note',
      'routes',
      waiting.length,
      `stage(s) have no route yet, so they carry no geometry, safety plan or roadbook: ${names}.`,
    ),
    ...counted(
      'note',
      'roadbook',
      report.roadbookDrawingGap.notes,
      'roadbook note(s) export without their tulip drawing. Distances, positions and semantics are all present; the picture is not, pending decisions with the FIA on arrows, roads and icon naming.',
    ),
    ...counted(
      'check',
      'roadbook',
      report.organiserNotesDrawnOnly,
      'organiser note(s) were drawn rather than typed. The FIA format carries note text only, so those are not in the dataset.',
    ),
  ]
}

/** One finding for all things of a kind; none where there are none. */
const counted = (severity: Severity, area: Area, count: number, text: string): ExportFinding[] =>
  count ? [{ severity, area, count, message: `${count} ${text}` }] : []

const largeFile = (readable: string): ExportFinding => ({
  severity: 'note',
  area: 'size',
  message: `This export is about ${readable}. The FIA format stores every coordinate as a full entity, so a long event produces a large file.`,
})
