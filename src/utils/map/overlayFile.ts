import type { OverlayContent, OverlayFile, OverlayMarker, OverlayPosition } from '@/types/map'
import { greatCircleDistance, ROADBOOK_EARTH_RADIUS_KM } from '@/utils/route/track/greatCircle'
import { positionKey, ramerDouglasPeucker } from '@/utils/route/track/ramerDouglasPeucker'
import { lineThrough } from './place'

/** Degrees that a drawn line may lie beside the track that was read. */
const TOLERANCE = 3e-5
/** GPX files hold recorded tracks, which are looked at more closely. */
const GPX_TOLERANCE = 1.5e-5

const asPoint = ([lon, lat]: OverlayPosition) => ({ lon, lat })

/** The tracks with fewer points; those at a marker stay. */
export function simplifyTracks(
  tracks: readonly OverlayPosition[][],
  markers: readonly OverlayMarker[],
  tolerance: number,
): OverlayPosition[][] {
  const keys = new Set(markers.map(({ position }) => positionKey(asPoint(position))))
  return tracks.map((track) => {
    const line = lineThrough(track.map(asPoint))
    if (!tolerance) return line
    return ramerDouglasPeucker(line.map(asPoint), tolerance, keys).map(({ lon, lat }) => [lon, lat])
  })
}

function lengthOf(tracks: readonly OverlayPosition[][]): number {
  let length = 0
  for (const track of tracks)
    for (let i = 1; i < track.length; i++) {
      const [[lon, lat], [nextLon, nextLat]] = [track[i - 1]!, track[i]!]
      length += greatCircleDistance(lat, lon, nextLat, nextLon, ROADBOOK_EARTH_RADIUS_KM)
    }
  return length
}

function channel(hue: number, saturation: number, lightness: number, offset: number): string {
  const place = (offset + hue / 30) % 12
  const reach = saturation * Math.min(lightness, 1 - lightness)
  const value = lightness - reach * Math.max(-1, Math.min(place - 3, 9 - place, 1))
  return Math.round(value * 255)
    .toString(16)
    .padStart(2, '0')
}

/** A colour that stands out on any map; `random` answers 0 up to 1. */
export function generateRandomBrightColor(random = Math.random): string {
  const hue = Math.floor(random() * 360)
  const saturation = (80 + Math.floor(random() * 20)) / 100
  const lightness = (50 + Math.floor(random() * 15)) / 100
  return `#${[0, 8, 4].map((offset) => channel(hue, saturation, lightness, offset)).join('')}`
}

interface Part {
  filename: string
  markers: OverlayMarker[]
  tracks: OverlayPosition[][]
}

/** A GPX file with several tracks becomes an overlay for each; the first one has the waypoints. */
function partsOf(name: string, { markers, tracks }: OverlayContent, isGpx: boolean): Part[] {
  if (!isGpx || tracks.length < 2)
    return [{ filename: name, markers, tracks: tracks.flatMap(({ segments }) => segments) }]
  return tracks.map((track, index) => ({
    filename: track.name || `${name} (Track ${index + 1})`,
    markers: index ? [] : markers,
    tracks: [track.segments.flat()],
  }))
}

/** What the map shows of a file that was read. */
export function overlaysOf(path: string, name: string, content: OverlayContent): OverlayFile[] {
  const isGpx = /\.gpx$/i.test(path)
  return partsOf(name, content, isGpx).map(({ filename, markers, tracks }) => ({
    id: crypto.randomUUID(),
    filename,
    filepath: path,
    visible: true,
    markerCount: markers.length,
    trackCount: tracks.length,
    trackDistance: lengthOf(tracks),
    markers: markers.length ? [markers] : [],
    tracks: simplifyTracks(tracks, markers, isGpx ? GPX_TOLERANCE : TOLERANCE),
    color: generateRandomBrightColor(),
    originalTracks: tracks,
  }))
}
