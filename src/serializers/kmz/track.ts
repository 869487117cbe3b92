import type { Waypoint } from '@/model/types'
import { element, folder, styleUrl, text, TRACK_FOLDER } from './elements'

/** A piece of the track in one colour. */
export interface ColoredSegment {
  color: 'red' | 'blue' | 'orange' | 'yellow'
  /** "lon,lat,ele". */
  coordinates: string[]
}

export interface ColoredSegments {
  base: ColoredSegment[]
  orange: ColoredSegment[]
  yellow: ColoredSegment[]
}

const coordinateText = ({ lat, lon, ele }: Waypoint) => `${lon.toFixed(5)},${lat.toFixed(5)},${ele || 0}`

/**
 * Cuts the track where its colour changes. The point of the change ends one piece and begins the next, so
 * that no gap shows; `colorAt` gives nothing where there is no piece at all.
 */
function cut<C extends ColoredSegment['color']>(
  points: readonly Waypoint[],
  coordinates: readonly string[],
  colorAt: (point: Waypoint) => C | undefined,
): ColoredSegment[] {
  const segments: ColoredSegment[] = []
  let open: ColoredSegment | undefined
  points.forEach((point, index) => {
    const color = colorAt(point)
    open?.coordinates.push(coordinates[index]!)
    if (color === open?.color) return
    open = color && { color, coordinates: [coordinates[index]!] }
    if (open) segments.push(open)
  })
  // The last point may open a piece that nothing follows.
  return segments.filter((segment) => segment.coordinates.length > 1)
}

/** A road rally's track has no coloured zones. */
export function buildColoredSegments(points: readonly Waypoint[], isRoadRally: boolean): ColoredSegments {
  const coordinates = points.map(coordinateText)
  const zones = (color: 'orange' | 'yellow', isActive: (point: Waypoint) => boolean | undefined) =>
    isRoadRally ? [] : cut(points, coordinates, (point) => (isActive(point) ? color : undefined))
  return {
    base: cut(points, coordinates, ({ t_baseColor }) => (t_baseColor === 'blue' ? 'blue' : 'red')),
    orange: zones('orange', ({ t_orangeActive }) => t_orangeActive),
    yellow: zones('yellow', ({ t_yellowActive }) => t_yellowActive),
  }
}

const LOOKS = {
  red: { style: 'trackStyleRed', name: (n: number) => `Track Segment ${n} - Special Stage` },
  blue: { style: 'trackStyleBlue', name: (n: number) => `Track Segment ${n} - Transit Section` },
  orange: { style: 'trackStyleOrange', name: (n: number) => `Speed Zone ${n}` },
  yellow: { style: 'trackStyleYellow', name: (n: number) => `Neutralization Zone ${n}` },
}

const placemarks = (segments: readonly ColoredSegment[]): string =>
  segments
    .map(({ color, coordinates }, index) =>
      element(
        'Placemark',
        text('name', LOOKS[color].name(index + 1)),
        styleUrl(LOOKS[color].style),
        element(
          'LineString',
          text('tessellate', 1),
          text('altitudeMode', 'clampToGround'),
          element('coordinates', coordinates.join('\n')),
        ),
      ),
    )
    .join('')

export function trackFoldersXml({ base, orange, yellow }: ColoredSegments): string {
  const zones = (name: string, segments: ColoredSegment[]) =>
    segments.length ? folder(name, '', placemarks(segments)) : ''
  return [
    zones('Orange - Speed Zones', orange),
    zones('Yellow - Neutralization/Transfer Zones', yellow),
    folder(TRACK_FOLDER, `Complete rally route with ${base.length} segment(s)`, placemarks(base)),
  ].join('')
}
