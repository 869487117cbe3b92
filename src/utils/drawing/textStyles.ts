import type { TextElement } from '@/model/elements'
import { NOTE_TEXT_SIZE_SMALL } from './notesLayout/noteTextSize'
import { suffixSize } from './measure/textMeasure'
import type { CellContext } from './cellTexts/cellContext'
import { TC_TEXT_SIZE, fittingSize, roomBesideIcon } from './cellTexts/controlTexts'
import { isHeading } from './cellTexts/textContent'

/** How a run of letters differs from the rest of its text. */
export interface LetterStyle {
  fontSize?: number
  fontWeight?: 'normal' | 'bold'
}

/** Styles by line, then by position in the line. */
export type TextStyles = Record<number, Record<number, LetterStyle>>

const STAGE_NUMBER_SIZE = 16

/** The letters that print unlike the rest of their text, by what the text says. */
export function textStyles(element: TextElement, content: string, context: CellContext): TextStyles {
  const lines = content.split('\n')
  if (isHeading(element)) return headingSuffix(element, lines)
  if (element.smartTag === 'tc')
    return styleLines(lines, (line) => ({ fontWeight: line === 0 ? 'bold' : 'normal' }))
  if (element.smartTag === 'dss' || element.smartTag === 'ass') {
    const base = element.fontSize ?? TC_TEXT_SIZE
    const width = Number(element.width) || roomBesideIcon(context)
    const nameSize = fittingSize([lines[2] ?? ''], width, base)
    return styleLines(lines, (line) => {
      if (line === 1) return { fontWeight: 'bold', fontSize: Math.min(STAGE_NUMBER_SIZE, base + 1) }
      if (line === 2 && nameSize < base) return { fontWeight: 'normal', fontSize: nameSize }
      return { fontWeight: 'normal' }
    })
  }
  return {}
}

/** The "A" or "C" of an average or calculated heading, beside the number or under it. */
function headingSuffix({ src, capStatic, fontSize }: TextElement, lines: string[]): TextStyles {
  const [first = '', second] = lines
  const lettered = capStatic ? /^\d{1,3}\n[AC]$/.test(lines.join('\n')) : /[AC]$/.test(src ?? '')
  if (!lettered) return {}
  const small = { fontSize: suffixSize(Number(fontSize) || NOTE_TEXT_SIZE_SMALL) }
  return second === undefined ? { 0: { [first.length - 1]: small } } : { 1: { 0: small } }
}

function styleLines(lines: string[], styleOf: (line: number) => LetterStyle): TextStyles {
  return Object.fromEntries(
    lines.map((line, i) => {
      const style = styleOf(i)
      return [i, Object.fromEntries(Array.from(line, (_, char) => [char, style]))]
    }),
  )
}
