/** Build-time switch of the organiser suite: off as shipped, on in the suite's own tests. */
declare const __ORGANIZER_SUITE__: boolean
