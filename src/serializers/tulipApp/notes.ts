import { fieldsOf, listOf, textOf, type Fields } from '@/utils/data/unknownFields'
import { withCharacters } from './characters'
import { type NormalizedPoint } from './points'

/** The text that a reader sees, on one line. */
export function stripHtml(html: string): string {
  return withCharacters(html.replace(/<[^>]*>/g, ' '))
    .replace(/\s+/g, ' ')
    .trim()
}

/** A glyph is named by its picture's file; undefined for any other picture. */
export function glyphNameFromSrc(src: unknown): string | undefined {
  return /glyphs\/([^/]+?)\.svg/i.exec(textOf(src) ?? '')?.[1]
}

const glyphNamesFromHtml = (html: string) =>
  Array.from(html.matchAll(/glyphs\/([^/"']+?)\.svg/gi), ([, name]) => name!)

/** What the notes say and which glyphs they show, in the order of the file. */
export function extractNotes(point: Pick<NormalizedPoint, 'notes' | 'noteJson'>): {
  text: string
  glyphNames: string[]
} {
  const html = textOf(point.notes?.text) ?? ''
  const objects = listOf(canvasOf(point.noteJson).objects).map(fieldsOf)
  const pictures = (items: readonly Fields[]) => items.flatMap(({ src }) => glyphNameFromSrc(src) ?? [])
  const texts = [stripHtml(html), ...objects.map((object) => textOf(object.text)?.trim())]
  return {
    text: texts.filter(Boolean).join(' '),
    glyphNames: [
      ...pictures(listOf(point.notes?.glyphs).map(fieldsOf)),
      ...glyphNamesFromHtml(html),
      ...pictures(objects),
    ],
  }
}

function canvasOf(noteJson: unknown): Fields {
  if (typeof noteJson !== 'string') return fieldsOf(noteJson)
  try {
    return fieldsOf(JSON.parse(noteJson))
  } catch {
    return {}
  }
}
