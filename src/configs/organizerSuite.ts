/** Whether this build holds the organiser suite: itinerary, organiser notes, safety plan, FIA dataset. */
export const organizerSuite: boolean = __ORGANIZER_SUITE__
