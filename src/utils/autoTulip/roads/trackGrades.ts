import { SMALL_TRACK_PISTE, TRACK_PISTE, words, type DraftedRoadType } from '../roadTypes'

const GOOD = words('grade1 grade2 grade3 excellent good intermediate')
const POOR = words('grade4 grade5 bad very_bad horrible very_horrible impassable')

/** The track that a `tracktype` or a `smoothness` tells of, the first one counting. */
export function trackGrade(tracktype = '', smoothness = ''): DraftedRoadType | undefined {
  for (const grade of [tracktype.toLowerCase(), smoothness.toLowerCase()]) {
    if (GOOD.has(grade)) return TRACK_PISTE
    if (POOR.has(grade)) return SMALL_TRACK_PISTE
  }
  return undefined
}
