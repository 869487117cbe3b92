/** The level on which a road passes. */
export interface RoadGrade {
  structure: 'none' | 'bridge' | 'tunnel'
  layer: number
}

/** Words that map data uses for a bridge or a tunnel that is none. */
const NEGATIVE = ['', 'no', 'none', 'false', '0']

const isPositive = (tag = ''): boolean => !NEGATIVE.includes(tag.trim().toLowerCase())

function normalizeLayer(layer: string | number = 0): number {
  if (typeof layer === 'number') return Math.trunc(layer) || 0
  return /^\s*-?\d+\s*$/.test(layer) ? parseInt(layer, 10) : 0
}

/** The level that the tags of a way or the properties of a tile's road tell of. */
export function normalizeGrade(tags: {
  bridge?: string
  tunnel?: string
  structure?: string
  layer?: string | number
}): RoadGrade {
  const named = tags.structure?.trim().toLowerCase()
  const structure = isPositive(tags.bridge)
    ? 'bridge'
    : isPositive(tags.tunnel)
      ? 'tunnel'
      : named === 'bridge' || named === 'tunnel'
        ? named
        : 'none'
  return { structure, layer: normalizeLayer(tags.layer) }
}

/** Two roads that cross without meeting. Data often lacks the layer of a bridge. */
export function isGradeSeparated(a: RoadGrade, b: RoadGrade): boolean {
  return a.layer !== b.layer || (a.structure !== b.structure && [a.structure, b.structure].includes('none'))
}
