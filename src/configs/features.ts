/**
 * Features that have their place in the program but may still have to be built. Whoever has built one
 * sets it to true: its menu items, keys, buttons and command line switches then work.
 */
export const isBuilt = {
  /** Sign-in and the user's roadbooks: `components/account`. */
  account: true,
  /** `components/map/MapPane`, with all that is drawn on the map. */
  map: true,
  mapOverlays: true,
  ownMaps: true,
  streetView: true,
  directionsCache: true,
  /** Roadbooks of other programs, with their drawings. */
  foreignRoadbooks: true,
  /** The printed roadbook: `components/print`. */
  print: true,
  kmz: true,
  tsdSheet: true,
  /** Recorder and validator. */
  gps: true,
  /** Tulips drafted from map data: `components/autoTulip`. */
  drafting: true,
  elevationProfile: true,
  /** Of the organiser suite. */
  itinerary: true,
  safetyPlan: true,
  /** The safety plan as PDF and on the web. */
  safetyPlanExport: true,
  fiaDataset: true,
}

export type Feature = keyof typeof isBuilt
