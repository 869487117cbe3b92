import { notesWidthFor } from '@/formatGeometry'
import type { IconElement, LayeredElement } from '@/model/elements'
import type { Format, Waypoint } from '@/model/types'
import { buildEtCapElements } from '@/utils/drawing/etMarkers/etElements'
import { etCapSuffixOf, isEtCapType } from '@/utils/drawing/etMarkers/etMarkers'

function isCapGroup(element: LayeredElement): element is IconElement {
  return element.type === 'Icon' && !!element.etGroup && isEtCapType(element.etType)
}

/**
 * Older roadbooks drew a distance marker with a heading as one element. Puts its three parts in the place
 * of each, so that they can be moved one by one.
 */
export function migrateEtDistanceElements({ notes }: Waypoint, format: Format): void {
  const groups = notes.elements.filter(isCapGroup)
  if (!groups.length) return
  const parts = groups.flatMap((group, row) =>
    buildEtCapElements(
      group.etDistanceIndex ?? row + 1,
      group.etCapSuffix || etCapSuffixOf(group.etType),
      row,
      group,
      notesWidthFor(format),
    ),
  )
  notes.elements = [...notes.elements.filter((element) => !isCapGroup(element)), ...parts]
}
