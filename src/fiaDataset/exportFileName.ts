/** What an event's files hold, by the code in their names. */
export const ARTIFACT_CODES = {
  roadbook: 'RB',
  roadbookWithNotes: 'RBN',
  organizerNotesOnly: 'ORG',
  openRallyGpx: 'ORLY',
  plainGpx: 'GPX',
  kmz: 'KMZ',
  kml: 'KML',
  itinerary: 'ITIN',
  startSequence: 'START',
  safetyPlan: 'SAFE',
  fiaDataset: 'FIA',
  tsd: 'TSD',
  ertf: 'ERTF',
} as const

export type ArtifactKind = keyof typeof ARTIFACT_CODES

/** Files that an event has once, not for every day. */
export const EVENT_LEVEL_KINDS: ReadonlySet<ArtifactKind> = new Set(['fiaDataset'])

interface FileNameParts {
  eventCode: string
  kind: ArtifactKind
  day?: number
  /** "A4". */
  paper?: string
  extension: string
}

/** "DST_RB-A4_D03.pdf". */
export function exportFileName({ eventCode, kind, day, paper, extension }: FileNameParts): string {
  const isOfEvent = EVENT_LEVEL_KINDS.has(kind) || day === undefined
  const code = ARTIFACT_CODES[kind] + (paper ? `-${paper}` : '')
  const days = isOfEvent ? 'ALL' : `D${String(day).padStart(2, '0')}`
  return `${eventCode}_${code}_${days}.${extension.replace(/^\./, '')}`
}

/** The initials of a name, or the first consonants of a single word. */
export function defaultEventCode(eventName: string): string {
  const words = eventName.trim().split(/\s+/).filter(Boolean)
  const [word] = words
  if (!word) return 'VL'
  if (words.length > 1)
    return words
      .map((each) => Array.from(each)[0]!)
      .join('')
      .toUpperCase()
      .slice(0, 4)
  const upper = word.toUpperCase()
  const consonants = upper.replace(/[^A-Z0-9]|[AEIOU]/g, '')
  return (consonants.length >= 3 ? consonants : upper).slice(0, 3)
}
