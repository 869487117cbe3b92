import type { DrawnText } from '../drawing/captions'
import { FTEXT_LINE_HEIGHT, ftextLineEmWidth, type GlyphBox } from '../drawing/primitives'

/** Red exclamation marks that were typed; `w` and `h` are those of the marks themselves. */
interface DangerCaption extends GlyphBox {
  level: number
}

/** Height of an exclamation mark for a font of size 1, and the width of one to three of them for a mark's height. */
const MARK_HEIGHT = 0.5
const MARK_WIDTHS = [0, 0.33, 0.71, 1.09]

function isRedCaptionColor(color: string): boolean {
  const [red = 0, green = 255, blue = 255] = (color.match(/\d+/g) ?? []).map(Number)
  return red >= 150 && green <= 100 && blue <= 100
}

const isDanger = ({ text, color }: DrawnText) => /^!{1,3}$/.test(text) && isRedCaptionColor(color)
const isSame = (a: DrawnText, b: DrawnText) =>
  a.text === b.text && a.x === b.x && a.y === b.y && a.fontSize === b.fontSize
const widthOf = ({ text, fontSize }: DrawnText) => fontSize * ftextLineEmWidth(text)

/** Tells dangers from other texts. Marks side by side are one danger. */
export function dangerCaptions(texts: readonly DrawnText[]): { dangers: DangerCaption[]; rest: DrawnText[] } {
  const marks = texts
    .filter(isDanger)
    // Some are drawn twice to look bolder.
    .filter((mark, index, all) => all.findIndex((other) => isSame(mark, other)) === index)
    .sort((a, b) => a.x - b.x || a.y - b.y)
  const dangers: DangerCaption[] = []
  while (marks.length) {
    const cluster = [marks.shift()!]
    for (const mark of [...marks]) {
      const last = cluster.at(-1)!
      const size = Math.max(mark.fontSize, last.fontSize)
      const isBeside =
        Math.abs(mark.y - last.y) < 0.6 * size && mark.x - (last.x + widthOf(last)) < 0.8 * size
      if (isBeside) cluster.push(...marks.splice(marks.indexOf(mark), 1))
    }
    dangers.push(dangerOf(cluster))
  }
  return { dangers, rest: texts.filter((text) => !isDanger(text)) }
}

function dangerOf(cluster: readonly DrawnText[]): DangerCaption {
  const level = Math.min(
    3,
    cluster.reduce((sum, { text }) => sum + text.length, 0),
  )
  const h = MARK_HEIGHT * Math.max(...cluster.map(({ fontSize }) => fontSize))
  const middle = (from: number[], to: number[]) => (Math.min(...from) + Math.max(...to)) / 2
  return {
    level,
    w: h * MARK_WIDTHS[level]!,
    h,
    centerX: middle(
      cluster.map(({ x }) => x),
      cluster.map((mark) => mark.x + widthOf(mark)),
    ),
    centerY: middle(
      cluster.map(({ y }) => y),
      cluster.map(({ y, fontSize }) => y + FTEXT_LINE_HEIGHT * fontSize),
    ),
  }
}
