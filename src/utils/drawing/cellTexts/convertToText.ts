import type { TextElement } from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'

/** Where the text goes, and whatever else its maker knows of it. */
type TextPlace = Omit<Partial<TextElement>, 'type' | 'text' | 'src'> & Pick<TextElement, 'eId'>

/** Looks of the values that follow the waypoint; the first that the template holds counts. */
const VALUE_LOOKS: [value: string, look: Partial<TextElement>][] = [
  ['${cap}', { textBackgroundColor: '#fdef48', fontSize: 32, editable: false, cap: true }],
  ['${tsd}', { fontSize: 20, editable: false }],
  ['${et_distance}', { fontSize: 32, charSpacing: -50, color: '#44B973', editable: false }],
]

/** The text that an icon turns into when it is dropped; `convert_to` is a fixed text or a template. */
export function convertToText(icon: Partial<IconRecord>, place: TextPlace): TextElement {
  // These fields mean something else on a text.
  const { type: _type, position: _position, backgroundColor: _color, ...fields } = icon
  const src = icon.convert_to ?? ''
  const look = VALUE_LOOKS.find(([value]) => src.includes(value))?.[1]
  return { ...fields, ...place, type: 'Text', src, text: look ? '' : src, editable: true, ...look }
}
