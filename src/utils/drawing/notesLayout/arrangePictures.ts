import { DEFAULT_ICON_WIDTH, ICON_WIDTH_INCREASING } from '@/constants'
import { notesWidthFor } from '@/formatGeometry'
import type { IconElement, TextElement } from '@/model/elements'
import type { Box } from '../measure/boxes'
import { boxOf, drawnIcon, isCode, type Placed } from '../measure/iconBox'
import { heightOfHeading } from '../measure/textMeasure'
import type { Note, TextPlace } from './flow'
import { centreLine, ICON_PADDING_HORIZ, placeIcons, type Arrangement } from './placeIcons'
import type { Layout, Parts } from './layout'

/** How large icons are, and where they stand; where they are already while a note is typed. */
export interface Way {
  shrink: number
  at: Arrangement | 'stored'
}

const MAX_ICON_WIDTH = DEFAULT_ICON_WIDTH + ICON_WIDTH_INCREASING
/** An icon of this width is told at a glance. */
const CLEAR_ICON_WIDTH = 30
/** Between the icons and a note under or beside them. */
const NOTE_TEXT_ICON_GAP = 4
/** What the note text leaves of the cell's width. */
const NOTE_TEXT_BOX_INSET = 19
const IMPORTED_TEXT_WIDTH = 160
const IMPORTED_TEXT_SIZE = 17
/** Of headings, which stand among the icons and shrink with each object in the row. */
const DEFAULT_FONT_SIZE = 50
const TEXT_SIZE_DECREASE = 5
const MIN_CAP_FONT_SIZE = 10
/** The largest heading that is no wider than an icon. */
const CAP_SHARE = 0.6

/** Icons and headings as the layout assistant puts them. */
export interface ArrangedPictures extends Layout {
  boxes: readonly Box[]
  /** Where the only note of a cell has its place beside them. */
  homeOf(note: TextPlace): Pick<Note, 'home' | 'top'>
}

export function arrangePictures(
  { icons, format, room, isImport, isAutomatic }: Parts,
  headings: readonly TextElement[],
  { at, shrink }: Way,
): ArrangedPictures {
  const largest = isImport ? DEFAULT_ICON_WIDTH : MAX_ICON_WIDTH
  const places =
    at === 'stored'
      ? icons.map(drawnIcon)
      : placeIcons([...icons, ...headings], { at, shrink, largest }, format, room)
  const isHeading = ({ item }: Placed) => headings.includes(item as TextElement)
  const texts = new Map<string, TextPlace>()
  for (const place of places) {
    if (!isHeading(place)) continue
    const { eId, text } = place.item as TextElement
    const fontSize = headingSize(places.length, place.w)
    place.h = heightOfHeading(text, fontSize)
    texts.set(eId, { x: place.x, y: place.y, width: 0, fontSize, lineHeight: 0.8 })
  }
  const boxes = places.map(boxOf)
  return {
    icons: at === 'stored' ? [...icons] : places.filter((place) => !isHeading(place)).map(arrangedIcon),
    texts,
    boxes,
    codes: boxes.filter((_, index) => isCode(places[index]!.item)),
    merit: Math.min(1, ...places.map(({ w }) => w / CLEAR_ICON_WIDTH)),
    homeOf: (note) => {
      const width = notesWidthFor(format)
      const home = {
        ...note,
        lineHeight: 0.8,
        x: width / 2,
        y: centreLine(format),
        width: width - NOTE_TEXT_BOX_INSET,
      }
      if (at === 'left') {
        const left = Math.max(...boxes.map(({ right }) => right)) + NOTE_TEXT_ICON_GAP
        return { home: { ...home, x: (left + room.area.right) / 2, width: room.area.right - left } }
      }
      if (format === 'road_rally') {
        const box = width * 0.72
        const column = places.filter(({ item }) => !isCode(item))
        const beside = Math.max(0, ...column.map(({ w }) => w)) + 2 * ICON_PADDING_HORIZ + box / 2
        return { home: { ...home, x: places.length ? beside : width / 2, width: box } }
      }
      if (!places[0]) return { home }
      if (isImport) {
        const fontSize = isAutomatic ? home.fontSize : IMPORTED_TEXT_SIZE
        return {
          home: { ...home, width: IMPORTED_TEXT_WIDTH, fontSize, y: 69 - (DEFAULT_ICON_WIDTH - places[0].w) },
        }
      }
      if (!isAutomatic) return { home: { ...home, y: centreLine(format) * 1.75 } }
      return { home, top: Math.max(...boxes.map(({ bottom }) => bottom)) + NOTE_TEXT_ICON_GAP }
    },
  }
}

/** The layout's sizes hold alone: a scale from dragging would multiply them. */
function arrangedIcon({ item, x, y, w }: Placed): IconElement {
  const { scaleX: _, scaleY: __, own: ___, ...icon } = item as IconElement
  // The user's own icons have a height too, which would squash them at another width.
  return { ...icon, x, y, w, ...(icon.h && icon.w && { h: (icon.h * w) / icon.w }) }
}

function headingSize(count: number, width: number): number {
  const size = Math.max(MIN_CAP_FONT_SIZE, DEFAULT_FONT_SIZE - TEXT_SIZE_DECREASE * count)
  return count > 1 ? Math.min(size, Math.floor(width * CAP_SHARE)) : size
}
