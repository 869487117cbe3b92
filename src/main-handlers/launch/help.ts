/*
 * Answers launches that only ask for the usage or the version; any other command line gives
 * undefined, and the launch goes on.
 */
import { FORMATS } from '@/model/formats'
import { PAGE_SIZES } from '@/utils/print/pageLayout'

/**
 * Formats and page sizes come from the lists that launchProblem checks against, so help and check
 * agree.
 */
const HELP = `velmora [FILE.vl2]                opens a roadbook

  --open=FILE                     opens a roadbook or a track
  --change-format=FORMAT          turns it into ${FORMATS.join(', ')}

  --pdf=FILE [--pagesize=SIZE]    writes it as PDF: ${PAGE_SIZES.join(', ')}
  --gpx=FILE                      as GPX for rally computers
  --plain-gpx=FILE                as GPX for all others
  --kml=FILE  --kmz=FILE          for maps
  --tsd=FILE                      as a workbook for regularity rallies
  --quit                          ends the program when everything is written

  --version  --help`

/** What a launch only asks about the program. */
export function answerTo(argv: readonly string[], version: string): string | undefined {
  // Help wins where both switches are given.
  if (argv.includes('--help')) return HELP
  if (argv.includes('--version')) return version
  return undefined
}
