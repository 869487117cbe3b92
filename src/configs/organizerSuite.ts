/** Whether this build holds the organiser suite: itinerary, organiser notes, safety plan, FIA dataset. */
export const organizerSuite: boolean = __ORGANIZER_SUITE__

/** The folder of a part of this build; both builds can lie side by side. */
export const builtPart = (part: 'page' | 'preload' | 'panorama'): string =>
  `dist/${organizerSuite ? 'organizer-' : ''}${part}`
