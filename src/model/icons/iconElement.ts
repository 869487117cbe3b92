import type { IconElement } from '@/model/elements'
import type { IconRecord } from './iconRecord'

type Place = Partial<Pick<IconElement, 'x' | 'y' | 'w' | 'h' | 'z' | 'angle'>>

/** An element of a drawing that shows this icon, with options of its own. */
export function newIconElement(icon: IconRecord, place: Place): IconElement {
  const { type: _, ...fields } = icon
  return {
    ...fields,
    ...place,
    type: 'Icon',
    eId: crypto.randomUUID(),
    options: { ...icon.options },
  }
}
