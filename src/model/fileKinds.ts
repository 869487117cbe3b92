import { phrase } from '@/configs/i18n'

/** The files that the program opens and writes, each as a file dialog's filter. */
export const FILE_KINDS = {
  roadbook: { name: 'Velmora', extensions: ['vl2'] },
  gpx: { name: 'GPX', extensions: ['gpx'] },
  kml: { name: 'KML', extensions: ['kml'] },
  kmz: { name: 'KMZ (Google Earth)', extensions: ['kmz'] },
  pdf: { name: 'PDF', extensions: ['pdf'] },
  csv: { name: 'CSV', extensions: ['csv'] },
  tulip: { name: phrase('Tulip Roadbook'), extensions: ['tlp'] },
  rivernotes: { name: phrase('RiverNotes 2 Roadbook'), extensions: ['tvrx', 'tprj'] },
  fia: { name: phrase('FIA Rally Dataset'), extensions: ['json'] },
  sealedPlan: { name: phrase('Velmora Safety Plan'), extensions: ['vlsafety'] },
}

export type FileKind = keyof typeof FILE_KINDS

/** Tells by its name what a file is. */
export function kindOf(path: string): FileKind | undefined {
  const ending = /\.([^./\\]+)$/.exec(path)?.[1]?.toLowerCase() ?? ''
  return (Object.keys(FILE_KINDS) as FileKind[]).find((kind) => FILE_KINDS[kind].extensions.includes(ending))
}

export const VL_READABLE_VL2_TYPES = FILE_KINDS.roadbook.extensions
/** Files of a track alone: what becomes of one is a matter of the import options. */
export const VL_READABLE_TRACK_TYPES = ['gpx', 'kml', 'kmz']
/** What the editor offers to open, unless one kind is asked for. */
export const VL_READABLE_TYPES = [...VL_READABLE_VL2_TYPES, ...VL_READABLE_TRACK_TYPES, 'json']

export const isNative = (path: string) => kindOf(path) === 'roadbook'
export const isTrack = (path: string) => VL_READABLE_TRACK_TYPES.includes(kindOf(path) ?? '')
