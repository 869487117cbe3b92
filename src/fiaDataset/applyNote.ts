/*
 * Turns one roadbook note of a dataset into the marker, icons and text of a waypoint. `applyNote`
 * lets the marker take its tokens first, makes signs of the tokens that remain, writes the
 * annotations as lines of a single text, and then has icons and text laid out together. It
 * converts no units: `withWholeSpeeds` does that for a note whose limits are to be in the
 * roadbook's own unit.
 */
import { DEFAULT_ICON_WIDTH } from '@/constants'
import type { IconElement, TextElement } from '@/model/elements'
import { catalogue } from '@/model/icons/catalogue'
import { newIconElement } from '@/model/icons/iconElement'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { Format, Waypoint } from '@/model/types'
import { newWaypointIcon } from '@/model/waypointIcon'
import { arrangeImported } from '@/utils/drawing/notesLayout/arranged'
import { fieldsOf, listOf, numberOf, textOf, type Fields } from '@/utils/data/unknownFields'
import type { DatasetImportSummary } from './importSummary'
import { markerFor, noteSignFor } from './tokenIcons'

/**
 * Words that go before the value in the text. The keys are `unknown` because an annotation's type
 * is looked up unchecked.
 */
const LINE_HEADS: ReadonlyMap<unknown, string> = new Map([
  ['speedLimit', 'Speed'],
  ['cap', 'CAP'],
  ['hazard', 'Danger'],
])

/**
 * Only ever added to here, so one summary can gather the results of many notes.
 */
type Counters = Pick<DatasetImportSummary, 'controlIcons' | 'noteIcons' | 'textNotes' | 'unmapped'>

/**
 * Writes what a roadbook note says into a waypoint: its marker, the signs of its notes and their text.
 * `endedLimit` is a speed limit that holds no longer.
 */
export function applyNote(
  waypoint: Waypoint,
  note: Fields,
  format: Format,
  counters: Counters,
  endedLimit = 0,
): void {
  // A new list, so taking tokens out below leaves the note as it was.
  const tokens = listOf(note.tokens).flatMap((token) => textOf(token) || [])
  // A marker that the waypoint already has stays, and all tokens then go on to the signs.
  const marker = waypoint.waypointIcon ? undefined : markerFor(tokens, format)
  if (marker) {
    waypoint.waypointIcon = newWaypointIcon(marker.icon)
    counters.controlIcons++
    // What the marker tells is not drawn again as a sign. One occurrence goes for each, and each
    // must be in the list: at -1, `splice` would take the last token.
    for (const token of marker.tokens) tokens.splice(tokens.indexOf(token), 1)
  }

  const icons: IconElement[] = []
  // In a row from the left, 50 wide with gaps of 6: x is 8, then 64, then 120.
  const addSign = (icon: IconRecord) =>
    icons.push(newIconElement(icon, { ...SIGN_SIZE, x: 8 + 56 * icons.length, y: 6 }))
  const end = endedLimit ? `End Speed Limit ${endedLimit}` : ''
  const endSign = catalogue.findByName(end)
  if (endSign) addSign(endSign)
  for (const token of tokens) {
    const icon = noteSignFor(token, statedValue(note, token), format)
    if (icon) addSign(icon)
    else counters.unmapped.push(`roadbook token ${token}`)
  }
  // An ended limit without a sign of its own becomes the first line. Empty lines go, so a note
  // with nothing to say gets no text.
  const lines = [endSign ? '' : end, ...listOf(note.annotations).map(annotationLine)].filter(Boolean)
  const texts = lines.length ? [noteText(lines)] : []
  counters.noteIcons += icons.length
  counters.textNotes += texts.length
  arrangeNotes(icons, texts, format)
  waypoint.notes = { elements: [...waypoint.notes.elements, ...icons, ...texts] }
}

const SIGN_SIZE = { w: DEFAULT_ICON_WIDTH, h: DEFAULT_ICON_WIDTH, z: 1, angle: 0 }

/** The note with its speed limits as a roadbook has them: whole ones, in its own unit. */
export function withWholeSpeeds(note: Fields, kmPerUnit: number): Fields {
  const whole = (stated: unknown): unknown => {
    const { type, value } = fieldsOf(stated)
    if (type !== 'speedLimit' || typeof value !== 'number') return stated
    // 80 km/h at 1.609344 km to the unit is 49.7, which becomes 50.
    return { type, value: Math.round(value / kmPerUnit) }
  }
  const tulip = fieldsOf(note.tulip)
  return {
    ...note,
    annotations: listOf(note.annotations).map(whole),
    tulip: { ...tulip, layers: listOf(tulip.layers).map(whole) },
  }
}

/** What a note says besides its speed limit. */
export const withoutSpeed = (note: Fields): unknown[] =>
  listOf(note.annotations).filter((stated) => fieldsOf(stated).type !== 'speedLimit')

/** A speed or a danger is told by a token; how fast or how bad stands in the tulip's layers. */
export function statedValue(note: Fields, token: string): number | undefined {
  // Layers come first, so the tulip's statement wins over an annotation of the same type.
  const stated = [...listOf(fieldsOf(note.tulip).layers), ...listOf(note.annotations)].map(fieldsOf)
  const kind = token === 'speed' ? 'speedLimit' : token === 'danger' ? 'hazard' : ''
  const { level, value } = stated.find(({ type }) => type === kind) ?? {}
  return numberOf(level ?? value) ?? undefined
}

function annotationLine(annotation: unknown): string {
  // A cap of 275 gives "CAP 275", and a type without a head gives its value alone. A speed limit
  // of 0 gives no line, but a cap of 0 does.
  const { type, value } = fieldsOf(annotation)
  const text = typeof value === 'number' || typeof value === 'string' ? String(value) : ''
  const head = LINE_HEADS.get(type)
  // No speed is in force, or nothing follows to head for.
  if (head && typeof value === 'number' && (value < 0 || (value === 0 && type === 'speedLimit'))) return ''
  return `${head ?? ''} ${text}`.trim()
}

export const noteText = (lines: readonly string[]): TextElement => ({
  eId: crypto.randomUUID(),
  type: 'Text',
  text: lines.join('\n'),
  width: 145,
  maxWidth: 222,
  maxHeight: 100,
  x: 0,
  y: 0,
  z: 0,
  fontSize: 16,
  lineHeight: 1.1,
  scaleX: 1,
  scaleY: 1,
  textAlign: 'center',
})

export function arrangeNotes(icons: IconElement[], texts: TextElement[], format: Format): void {
  if (!icons.length && !texts.length) return
  arrangeImported(icons, texts, format)
  // Has to follow the layout, as the heights are taken from the final widths to keep the icons
  // square.
  for (const icon of icons) icon.h = icon.w
}
