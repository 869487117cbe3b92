import { ET_GROUP_LEFT_INSET, ET_ROW_HEIGHT, ET_ROW_TOP, NOTES_WIDTH } from '@/constants'
import type { EtMarkerType, IconElement, LayeredElement, TextElement } from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'
import { getCurrentFormat, notesWidthFor } from '@/formatGeometry'
import { catalogue } from '@/model/icons/catalogue'
import { convertToText } from '../cellTexts/convertToText'
import { MARKER_FONT_SIZE, MARKER_GLYPH_WIDTH } from './markerLook'

const TEXT_WIDTH = 50
/** Centres in notes of the usual width. */
const PLACES = { glyph: 25, distance: 86, heading: 160 }

const lineOf = (row: number) => ET_ROW_TOP + ET_ROW_HEIGHT * row

/** An icon without its place in an older drawing, and without its own type: that of a marker is "Icon". */
function artworkOf(source: Partial<IconElement> | Partial<IconRecord> = {}): Partial<IconElement> {
  const { etGroup, etType, etCapSuffix, scaleX, scaleY, ...artwork } = source as Partial<IconElement>
  return artwork
}

/** The sign between two distances of one note. */
const glyphIcon = (): Partial<IconRecord> | undefined => catalogue.findByProp('double_note', true)

/**
 * Glyph, distance and heading of a marker that shows a heading: three elements on one line. The glyph can be
 * taken over from an older drawing of the marker.
 */
export function buildEtCapElements(
  index: number,
  suffix: string,
  row: number,
  glyph: Partial<IconElement> | Partial<IconRecord> | undefined = glyphIcon(),
  notesWidth = notesWidthFor(getCurrentFormat()),
): [IconElement, TextElement, TextElement] {
  const fit = Math.min(1, notesWidth / NOTES_WIDTH)
  const base = (x: number) => ({
    etDistanceIndex: index,
    eId: crypto.randomUUID(),
    angle: 0,
    x: x * fit,
    y: lineOf(row),
  })
  const text = (x: number, template: string, src: string, icon?: Partial<IconRecord>): TextElement => {
    const converted = convertToText({ ...icon, convert_to: template }, { ...base(x), w: TEXT_WIDTH })
    return { ...converted, src, fontSize: Math.round(MARKER_FONT_SIZE * fit), rerender: true }
  }
  return [
    {
      ...artworkOf(glyph),
      ...base(PLACES.glyph),
      w: glyph?.w ?? MARKER_GLYPH_WIDTH * fit,
      type: 'Icon',
      rerender: true,
    },
    text(PLACES.distance, '${et_distance}', '${et_distance}'),
    text(PLACES.heading, '${cap}', `\${et_distance_cap}${suffix}`, catalogue.findByProp('cap_type', 'cap')),
  ]
}

/** The one element that draws a whole marker without heading. It keeps the place and width of an older one. */
export function buildEtGroupElement(
  index: number,
  etType: EtMarkerType,
  row: number,
  older?: LayeredElement,
): IconElement {
  return {
    ...artworkOf(glyphIcon()),
    etDistanceIndex: index,
    etGroup: true,
    etType,
    etCapSuffix: '',
    eId: crypto.randomUUID(),
    w: older?.w ?? MARKER_GLYPH_WIDTH,
    angle: 0,
    x: ET_GROUP_LEFT_INSET,
    y: older?.y ?? lineOf(row),
    type: 'Icon',
    rerender: true,
  }
}
