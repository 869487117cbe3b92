/** The road types that drafted tulips use, by their ids in a drawing. */
export const SMALL_TRACK_PISTE = 4
export const TRACK_PISTE = 6
export const DUAL_CARRIAGEWAY = 12
export const TARMAC_ROAD = 18

export type DraftedRoadType =
  typeof SMALL_TRACK_PISTE | typeof TRACK_PISTE | typeof DUAL_CARRIAGEWAY | typeof TARMAC_ROAD

/** The classes and surfaces that a rule is for, as map data writes them. */
export const words = (text: string): ReadonlySet<string> => new Set(text.split(' '))
