interface Selection {
  /** Positions in the route; -1 for none. */
  selectedWptId: number
  multiSelectEnd: number
  boundingBoxSelection: readonly number[]
}

/** Positions of all selected points: a range, or the selected one with those of a box. */
export function selectedPoints({ selectedWptId, multiSelectEnd, boundingBoxSelection }: Selection): number[] {
  if (selectedWptId < 0) return [...boundingBoxSelection]
  if (multiSelectEnd < 0) return [...new Set([selectedWptId, ...boundingBoxSelection])]
  const first = Math.min(selectedWptId, multiSelectEnd)
  return Array.from({ length: Math.abs(selectedWptId - multiSelectEnd) + 1 }, (_, step) => first + step)
}
