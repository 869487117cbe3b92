import type { Point, TextElement } from '@/model/elements'
import { catalogue } from '@/model/icons/catalogue'
import { convertToText } from '@/utils/drawing/cellTexts/convertToText'
import type { DrawnText } from '../drawing/captions'
import type { CapHeadingMarker } from '../drawing/glyphClusters'
import { FTEXT_LINE_HEIGHT, ftextLineEmWidth } from '../drawing/primitives'

/** Of the letters that some organisers paste as a picture. */
export const RIVERNOTES_TEXT_COLOR_GREEN = 'rgb(40,160,60)'

const TEXT_MAX_WIDTH = 200
const TEXT_MAX_HEIGHT = 120

/** A text with its middle here, or with its upper left corner where the file has it. */
export function buildTulipTextElement(
  { text, fontSize, color, x, y }: Omit<DrawnText, 'sourceIndex'>,
  center?: Point,
): TextElement {
  const lines = text.split('\n')
  const width = Math.ceil(Math.max(...lines.map(ftextLineEmWidth)) * fontSize) + 4
  return {
    type: 'Text',
    eId: crypto.randomUUID(),
    text,
    // The program's letters are wider than the estimate at times: a line must not break.
    width: Math.min(TEXT_MAX_WIDTH, Math.ceil(width * 1.35) + 4),
    maxWidth: TEXT_MAX_WIDTH,
    maxHeight: TEXT_MAX_HEIGHT,
    fontSize,
    fontSizeLocked: true,
    color,
    x: center ? center.x : x + width / 2,
    y: center ? center.y : y + (fontSize * FTEXT_LINE_HEIGHT * lines.length) / 2,
  }
}

/** The letters of a picture, about as large as it. */
export function letteringElement(
  lettering: string,
  { centerX: x, centerY: y, h }: { centerX: number; centerY: number; h: number },
): TextElement {
  const fontSize = Math.min(40, Math.max(30, Math.round(0.9 * h)))
  return buildTulipTextElement(
    { text: lettering, fontSize, color: RIVERNOTES_TEXT_COLOR_GREEN, x, y },
    { x, y },
  )
}

/** A heading with the number that the organiser gave it, whatever the track says. */
export function capHeadingTextElement(marker: CapHeadingMarker): TextElement[] {
  const icon = catalogue.findByProp('cap_type', marker.capType)
  if (!icon?.convert_to) return []
  const { src: _, ...text } = convertToText(icon, {
    eId: crypto.randomUUID(),
    angle: 0,
    x: marker.centerX,
    y: marker.centerY,
  })
  return [
    {
      ...text,
      text: [marker.numberText, marker.suffix].filter(Boolean).join('\n'),
      cap: false,
      capStatic: true,
      editable: true,
      recalculate: false,
      fontSizeLocked: true,
    },
  ]
}
