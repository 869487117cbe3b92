import type { TextElement } from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'

/** Where a converted text goes, and whatever else its maker knows of it. */
export type TextPlace = Omit<Partial<TextElement>, 'type' | 'text' | 'src'> & Pick<TextElement, 'eId'>

/** Fields of the icon that say nothing of a text. */
type Kept = Omit<Partial<IconRecord>, 'type' | 'position' | 'backgroundColor'>

/** Looks of the values that follow the waypoint; the first that the template holds counts. */
const VALUE_LOOKS: [value: string, look: Partial<TextElement>][] = [
  ['${cap}', { textBackgroundColor: '#fdef48', fontSize: 32, editable: false, cap: true }],
  ['${tsd}', { fontSize: 20, editable: false }],
  ['${et_distance}', { fontSize: 32, charSpacing: -50, color: '#44B973', editable: false }],
]

/** The text that an icon turns into when it is dropped; `convert_to` is a fixed text or a template. */
export function convertToText(icon: Kept & TextPlace): TextElement {
  const template = icon.convert_to ?? ''
  const text = { ...icon, type: 'Text' as const, src: template, text: '', editable: true } as TextElement
  const look = VALUE_LOOKS.find(([value]) => template.includes(value))?.[1]
  return look ? { ...text, ...look } : { ...text, text: template }
}
