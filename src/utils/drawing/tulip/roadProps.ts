/** One of the strokes that lie on top of each other to show a kind of road. */
export interface RoadStroke {
  stroke: string
  strokeWidth: number
  strokeLineCap?: 'butt' | 'square'
  strokeDashArray?: number[]
}

const DEFAULT_ROAD_TYPE = 17

/** The strokes of a road type, the lowest first. */
export function getRoadProps(typeId = DEFAULT_ROAD_TYPE, color = 'black'): RoadStroke[] {
  const plain = (strokeWidth: number): RoadStroke[] => [{ stroke: color, strokeWidth }]
  const dashed = (strokeDashArray: number[]): RoadStroke[] => [
    { stroke: color, strokeWidth: 4, strokeLineCap: 'square', strokeDashArray },
  ]
  const lanes = (...widths: [stroke: string, strokeWidth: number][]): RoadStroke[] =>
    widths.map(([stroke, strokeWidth]) => ({ stroke, strokeWidth, strokeLineCap: 'butt' }))

  switch (typeId) {
    case 2:
      return dashed([5, 10])
    case 6:
    case 17:
      return plain(6)
    case 8:
      return [...plain(8), { stroke: 'white', strokeWidth: 4 }]
    case 10:
      return lanes([color, 8], ['white', 4])
    case 12:
      return lanes([color, 8.5], ['white', 5], ['grey', 2])
    case 14:
      return plain(8)
    case 15:
      return dashed([2, 9, 7, 9])
    case 16:
      return dashed([2, 9])
    case 18:
      return lanes([color, 7], ['white', 2.5])
    default:
      return plain(4)
  }
}
