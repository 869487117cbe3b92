import { Textbox } from 'fabric'
import { lineParts } from '@/utils/drawing/measure/textMeasure'

/** Each of these is a letter of its own; asking the browser where letters end takes most of a keystroke. */
const PLAIN_LETTERS = /^[\n -\u024f]*$/

/** A text that, where it has to part words, parts them as the notes' layout reckons. */
export class CellText extends Textbox {
  override graphemeSplit(value: string): string[] {
    return PLAIN_LETTERS.test(value) ? value.split('') : super.graphemeSplit(value)
  }

  override getGraphemeDataForRender(lines: string[]): ReturnType<Textbox['getGraphemeDataForRender']> {
    if (!this.splitByGrapheme) return super.getGraphemeDataForRender(lines)
    const wordsData = lines.map((line, lineIndex) => {
      let offset = 0
      const words = lineParts(line).map((part) => {
        const word = this.graphemeSplit(part)
        const width = this._measureWord(word, lineIndex, offset)
        offset += word.length
        return { word, width }
      })
      return words.length ? words : [{ word: [], width: 0 }]
    })
    return { wordsData, largestWordWidth: Math.max(...wordsData.flat().map(({ width }) => width)) }
  }
}
