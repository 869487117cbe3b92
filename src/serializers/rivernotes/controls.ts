import { DEFAULT_ICON_WIDTH } from '@/constants'
import type { IconElement } from '@/model/elements'
import { catalogue } from '@/model/icons/catalogue'
import { newIconElement } from '@/model/icons/iconElement'
import type { IconOptions, IconRecord } from '@/model/icons/iconRecord'
import type { Waypoint } from '@/model/types'
import { newWaypointIcon } from '@/model/waypointIcon'
import { SPEED_ICONS } from '@/serializers/waypointNaming/speedIcons'
import type { RiverNotesImportSummary } from './importSummary'
import { hashFpictureElement } from './pictures/hash'
import type { RiverNotesWaypoint } from './section'
import { allNamed, attributeOf, numberOf, textOf } from './xml'

/** The type of a waypoint that is none of the controls. */
const PLAIN_NOTE_TYPE = 'NOTE RB'

/** The program's codes for those of RiverNotes. */
const TYPE_TO_CONTROL_ICON_TYPE: ReadonlyMap<string, string> = new Map(
  ['DSS', 'ASS', 'WPM', 'WPE', 'WPC', 'WPS', 'DZ', 'FZ'].map((type) => [type, type.toLowerCase()]),
)
/** Elements that say what a waypoint is where its type does not. */
const CONTROL_ELEMENTS = ['dss', 'ass', 'stop', 'wpm', 'wpe', 'wpc', 'wps', 'dz', 'fz']

/** Pictures that stand for a control, by their hash. */
const CONTROL_GLYPH_TO_TYPE: ReadonlyMap<string, string> = new Map([
  ['4d44ba4f', 'DSS'],
  ['697bf8a0', 'ASS'],
  ['6176c794', 'CH1'],
  ['89fc57f4', 'DSS'],
  ['da156897', 'ASS'],
  ['1694a3ee', 'CH1'],
])
const FINISH_NEUTRALISATION_GLYPH = 'c9f27143'

export const isControlGlyphHash = (hash: string): boolean =>
  CONTROL_GLYPH_TO_TYPE.has(hash) || hash === FINISH_NEUTRALISATION_GLYPH

/** What a waypoint's own elements and those around it say about its controls. */
export interface ControlMarks {
  /** "DSS", "CH3"; empty for a plain note. */
  type: string
  /** The limit of the zone that the waypoint lies in. */
  ringSpeed?: number
  /** Start or finish of a neutralisation. */
  neutralisation?: 'DN' | 'FN'
}

const elementNamed = ({ extensionElements }: RiverNotesWaypoint, name: string) =>
  extensionElements.find(({ localName }) => localName === name)

const drawnElements = ({ canvases }: RiverNotesWaypoint) => [
  ...canvases.notes,
  ...canvases.leftnotes,
  ...canvases.tulip,
]

const pictureHashes = (source: RiverNotesWaypoint) =>
  allNamed(drawnElements(source), 'fpicture').map(hashFpictureElement)

export function resolveControlType(source: RiverNotesWaypoint): string {
  const type = source.metadata.get('TYPE')?.trim() ?? ''
  if (type && type !== PLAIN_NOTE_TYPE) return type
  const element = CONTROL_ELEMENTS.find((name) => elementNamed(source, name))
  if (element) return element.toUpperCase()
  const glyph = pictureHashes(source).find((hash) => CONTROL_GLYPH_TO_TYPE.has(hash))
  return (glyph && CONTROL_GLYPH_TO_TYPE.get(glyph)) ?? ''
}

function speedOf(source: RiverNotesWaypoint): number | null {
  return numberOf(textOf(elementNamed(source, 'speed')))
}

function zoneSpeed(source: RiverNotesWaypoint): number | undefined {
  const limits = [...source.metadata]
    .filter(([name]) => name.startsWith('VMAX'))
    .flatMap(([, text]) => numberOf(text) ?? [])
  return speedOf(source) ?? (limits.length ? Math.min(...limits) : undefined)
}

/** Reads the controls of a whole section: zones and neutralisations span several waypoints. */
export function controlMarksOf(waypoints: readonly RiverNotesWaypoint[]): ControlMarks[] {
  const marks = waypoints.map((source): ControlMarks => ({ type: resolveControlType(source) }))
  markZones(waypoints, marks)
  markNeutralisations(waypoints, marks)
  return marks
}

/** A speed limit holds behind its start, up to and with its finish. One that is never finished holds nowhere. */
function markZones(waypoints: readonly RiverNotesWaypoint[], marks: ControlMarks[]): void {
  marks.forEach(({ type }, start) => {
    const limit = type === 'DZ' ? zoneSpeed(waypoints[start]!) : undefined
    if (limit === undefined) return
    const next = marks.findIndex((mark, index) => index > start && (mark.type === 'DZ' || mark.type === 'FZ'))
    if (marks[next]?.type !== 'FZ') return
    for (const mark of marks.slice(start + 1, next + 1)) mark.ringSpeed = limit
  })
}

/** Where only the finish of a neutralisation is marked, it began at the arrival before. */
function markNeutralisations(waypoints: readonly RiverNotesWaypoint[], marks: ControlMarks[]): void {
  waypoints.forEach((source, index) => {
    if (elementNamed(source, 'neu_in')) marks[index]!.neutralisation = 'DN'
  })
  waypoints.forEach((source, index) => {
    const isFinish =
      elementNamed(source, 'neu_out') || pictureHashes(source).includes(FINISH_NEUTRALISATION_GLYPH)
    if (!isFinish) return
    marks[index]!.neutralisation = 'FN'
    const before = marks.slice(0, index).findLast((mark) => mark.neutralisation || mark.type === 'ASS')
    if (before) before.neutralisation ??= 'DN'
  })
}

/** Gives a waypoint its control, and the signs that belong to it as icons of the notes. */
export function applyControls(
  waypoint: Waypoint,
  source: RiverNotesWaypoint,
  marks: ControlMarks,
  index: number,
  summary: RiverNotesImportSummary,
): void {
  applyControlMapping(waypoint, source, marks.type, index, summary)
  if (marks.neutralisation) applyNeutralisation(waypoint, source, marks.neutralisation, summary)

  const speed = speedOf(source)
  if (marks.ringSpeed !== undefined) {
    // A reminder: the limit itself was set at the start of the zone.
    const sign = findSpeedIcon(marks.ringSpeed)
    pushNoteIcon(waypoint, sign && { ...sign, gpx_tags: '' })
  } else if (speed !== null && !showsSpeed(waypoint)) pushNoteIcon(waypoint, findSpeedIcon(speed))
  if (source.distanceReset)
    pushNoteIcon(waypoint, catalogue.findByProp('gpx_tags', '<openrally:reset>0</openrally:reset>'))
}

const showsSpeed = ({ notes }: Waypoint) =>
  notes.elements.some(
    (element) => element.type === 'Icon' && /<speed>\d+<\/speed>/.test(element.gpx_tags ?? ''),
  )

function applyControlMapping(
  waypoint: Waypoint,
  source: RiverNotesWaypoint,
  type: string,
  index: number,
  summary: RiverNotesImportSummary,
): void {
  if (!type) return
  if (type === 'STOP') {
    const time = numberOf(textOf(elementNamed(source, 'stop')))
    const icon = catalogue.findByProp('gpx_tags', '<stop>${time}</stop>')
    pushNoteIcon(waypoint, icon, time === null ? {} : { time })
    if (icon) countControl(summary, type)
    return
  }
  const isCheckpoint = /^CH\d+$/.test(type)
  const code = isCheckpoint ? 'cp' : TYPE_TO_CONTROL_ICON_TYPE.get(type)
  const icon = code && catalogue.findControl(code)
  if (!icon) {
    summary.unknownTypes.push({ index, type })
    return
  }
  waypoint.waypointIcon = newWaypointIcon(icon)
  Object.assign(waypoint.waypointIcon.options!, radiiOf(elementNamed(source, type.toLowerCase())))
  countControl(summary, isCheckpoint ? 'CH' : type)
  const limit = type === 'DZ' ? zoneSpeed(source) : undefined
  if (limit !== undefined) pushNoteIcon(waypoint, findSpeedIcon(limit))
}

/** The distances at which the control opens and counts as passed, where the file names them. */
function radiiOf(element: Element | undefined): IconOptions {
  if (!element) return {}
  const [open, clear] = ['open', 'clear'].map((name) => numberOf(attributeOf(element, name)))
  return { ...(open == null ? {} : { open }), ...(clear == null ? {} : { clear }) }
}

function countControl({ controlsRecognized }: RiverNotesImportSummary, category: string): void {
  controlsRecognized.set(category, (controlsRecognized.get(category) ?? 0) + 1)
}

/** "T: 15 MIN" somewhere in the drawings, in seconds. */
function drawnDuration(source: RiverNotesWaypoint): IconOptions {
  for (const text of allNamed(drawnElements(source), 'ftext')) {
    const minutes = /\bT\s*:?\s*(\d+)\s*MIN/i.exec(attributeOf(text, 'text'))?.[1]
    if (minutes) return { time: Number(minutes) * 60 }
  }
  return {}
}

function applyNeutralisation(
  waypoint: Waypoint,
  source: RiverNotesWaypoint,
  kind: 'DN' | 'FN',
  summary: RiverNotesImportSummary,
): void {
  const icon = catalogue.findControl(kind === 'DN' ? 'sn' : 'fn')
  if (!icon) return
  const options = kind === 'DN' ? drawnDuration(source) : {}
  if (waypoint.waypointIcon) pushNoteIcon(waypoint, icon, options)
  else {
    waypoint.waypointIcon = newWaypointIcon(icon)
    Object.assign(waypoint.waypointIcon.options!, options)
  }
  countControl(summary, kind)
}

const SPEEDS = [...new Set(Array.from(SPEED_ICONS.values(), ({ value }) => Number(value)))].sort(
  (a, b) => a - b,
)

/** The sign of the limit nearest to this one. */
function findSpeedIcon(speed: number): IconRecord | undefined {
  const nearest = SPEEDS.reduce((best, sign) =>
    Math.abs(sign - speed) < Math.abs(best - speed) ? sign : best,
  )
  return catalogue.findByProp('gpx_tags', `<speed>${nearest}</speed>`)
}

function pushNoteIcon(waypoint: Waypoint, icon: IconRecord | undefined, options?: IconOptions): void {
  if (icon) waypoint.notes.elements.push(noteIcon(icon, options))
}

/** An icon of the notes, which gets its place later. */
export function noteIcon(icon: IconRecord, options?: IconOptions): IconElement {
  const side = DEFAULT_ICON_WIDTH
  const element = newIconElement(icon, { angle: 0, w: side, h: side, x: 0, y: 0, z: 1 })
  return { ...element, options: { ...element.options, ...options } }
}
