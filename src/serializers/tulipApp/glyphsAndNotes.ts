/*
 * Spreads the glyphs of one point over the waypoint's tulip and notes. Names from the drawing and
 * then from the notes go through the same lookup, which counts them in the summary and gathers in
 * one list what has to be written out. The note is therefore put together last.
 */
import { DEFAULT_ICON_WIDTH } from '@/constants'
import type { IconElement, TextElement } from '@/model/elements'
import { newIconElement } from '@/model/icons/iconElement'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { Waypoint } from '@/model/types'
import { arrangeImported } from '@/utils/drawing/notesLayout/arranged'
import { fieldsOf, listOf } from '@/utils/data/unknownFields'
import { buildGlyphIconElement, liesBelowRoads } from './glyphElement'
import type { TulipImportSummary } from './importSummary'
import { mapGlyph } from './mapGlyph'
import { extractNotes, glyphNameFromSrc } from './notes'
import { type NormalizedPoint } from './points'

/** Puts the point's glyphs on the tulip and into the notes; those without an icon are written out there. */
export function applyGlyphsAndNotes(
  wpt: Waypoint,
  point: NormalizedPoint,
  summary: TulipImportSummary,
): void {
  const kept: string[] = []
  const below: IconElement[] = []
  const above: IconElement[] = []
  for (const glyph of listOf(point.tulipJson?.glyphs).map(fieldsOf)) {
    const icon = iconToDraw(glyphNameFromSrc(glyph.src), kept, summary)
    if (!icon) continue
    // Glyphs with a place of their own count too, so one without may leave a gap in the columns.
    const element = buildGlyphIconElement(icon, glyph, below.length + above.length)
    ;(liesBelowRoads(icon) ? below : above).push(element)
  }
  // The ground goes before the track in the list. `regenerateTulip` inserts side roads right
  // before the track, hence after the ground.
  wpt.tulip.elements = [...below, ...wpt.tulip.elements, ...above]

  const { text, glyphNames } = extractNotes(point)
  const icons = glyphNames
    .flatMap((name) => iconToDraw(name, kept, summary) ?? [])
    .map((icon) =>
      newIconElement(icon, { angle: 0, w: DEFAULT_ICON_WIDTH, h: DEFAULT_ICON_WIDTH, x: 0, y: 0, z: 1 }),
    )
  // Needs `kept` from both passes: "Keep left" and an unknown glyph "foo" give "Keep left foo".
  const note = [text, ...kept].join(' ').trim()
  const texts = note ? [buildNotesTextElement(note)] : []
  // Gives the icons and the text, all built at 0, 0, their places.
  arrangeImported(icons, texts, 'cross_country', { isAutomatic: true })
  wpt.notes.elements.push(...icons, ...texts)
}

/** Counts the glyph; a distance and a name without an icon go to `kept`, a control's marker is drawn elsewhere. */
function iconToDraw(
  name: string | undefined,
  kept: string[],
  summary: TulipImportSummary,
): IconRecord | undefined {
  // A picture that is no glyph leaves no trace in the summary.
  if (name === undefined) return undefined
  const mapped = mapGlyph(name)
  if (mapped.kind === 'icon') {
    summary.mappedGlyphs.push(name)
    // Such a marker counts as mapped although nothing is drawn here.
    return mapped.icon.position === 'wpm' ? undefined : mapped.icon
  }
  kept.push(mapped.text)
  const counted = mapped.kind === 'distance' ? summary.distanceGlyphs : summary.unmappedGlyphs
  counted.push(name)
  return undefined
}

const buildNotesTextElement = (text: string): TextElement => ({
  type: 'Text',
  eId: crypto.randomUUID(),
  text,
  maxWidth: 145,
  maxHeight: 100,
  x: 0,
  y: 0,
  z: 0,
})
