import type { RoadSegment, TrackElement, TulipDrawing } from '@/model/elements'
import { isStored } from './storedText'

function hasOnly(record: object, members: readonly string[]): boolean {
  let next = 0
  for (const member in record) {
    if (member === members[next]) next++
    else if (isStored(member)) return false
  }
  return next === members.length
}

function isUntouched(half: RoadSegment | undefined): boolean {
  return (
    half?.z === 0 && Array.isArray(half.handles) && !half.handles.length && hasOnly(half, ['handles', 'z'])
  )
}

/** The track of a tulip that nobody has drawn on: nearly every point has one, all alike but for the `eId`. */
export function untouchedTrack(tulip: TulipDrawing | undefined): TrackElement | undefined {
  const track = tulip?.elements?.length === 1 ? tulip.elements[0] : undefined
  const isPlain =
    track?.type === 'Track' &&
    track.z === 0 &&
    typeof track.eId === 'string' &&
    isUntouched(track.roadIn) &&
    isUntouched(track.roadOut) &&
    hasOnly(track, ['type', 'roadIn', 'roadOut', 'z', 'eId']) &&
    hasOnly(tulip!, ['elements'])
  return isPlain ? track : undefined
}
