/*
 * Turns an itinerary into comma-separated text whose cells come from the same column definitions
 * as the other printed documents. `itineraryCsv` looks up a row's texts by column name, adds the
 * label of its section and closes with totals and shares. The start sequence goes in front only
 * when a timing is passed, and its lines have two or six fields instead of eight.
 */
import type { EventInfoTiming, ItineraryRow } from '@/types/itinerary'
import type { ItineraryDocument } from '@/types/itineraryDocuments'
import { bandForRow, sectionBands } from '@/utils/itinerary/sectionBands'
import { distanceUnitLabel } from '@/utils/itinerary/unitLabels'
import { eventTypeOf, markedTarget, printedColumns } from './columns'
import { gapText } from './gapText'
import { dayTotalsLabel, totalDistances, totalShares } from './totals'

/**
 * A quote inside the text is doubled, so `TC1,"A"` becomes `"TC1,""A"""`.
 */
const quoted = (text: string): string => `"${text.replaceAll('"', '""')}"`
/** Identifiers and times stand bare, unless somebody has typed what would break the line. */
const bare = (text: string): string => (/[",\r\n]/.test(text) ? quoted(text) : text)

function startSequence({ eventInfo, stageStartTime }: ItineraryDocument, timing: EventInfoTiming): string[] {
  const pair = (name: string, value: string) => `${quoted(name)},${quoted(value)}`
  const headings = ['Class', 'Participants', 'Gap (min)', 'Start Time', 'End Time', 'Duration (min)']
  const gap = eventInfo.gapBetweenClassesMinutes
  return [
    quoted('START SEQUENCE'),
    '',
    ...(eventInfo.eventName ? [pair('Event', eventInfo.eventName)] : []),
    pair('Stage Start Time', stageStartTime),
    '',
    headings.map(quoted).join(),
    ...timing.classes.map(({ classId, className, participantCount, startTime, endTime, durationMinutes }) => {
      // The timing carries no gaps, so they are fetched from the class with the same id. Without
      // one the text is '1', which is also what `gapText` gives for a gap of zero.
      const entrants = eventInfo.classes.find(({ id }) => id === classId)
      const gaps = entrants ? gapText(entrants) : '1'
      // The duration stays an unquoted number, as does the count of participants.
      const times = [quoted(startTime), quoted(endTime), durationMinutes]
      return [quoted(className), participantCount, gaps, ...times].join()
    }),
    ...(gap ? ['', pair('Gap Between Classes', `${gap} min`)] : []),
    '',
    pair('Total Sequence Duration', `${timing.totalSequenceMinutes} min`),
    pair('First Start', timing.firstStartTime),
    pair('Last Start', timing.lastStartTime),
    '',
    '',
  ]
}

/** The itinerary as text, eight fields a line; with a timing the start sequence stands before it. */
export function itineraryCsv(itinerary: ItineraryDocument, timing?: EventInfoTiming): string {
  const { rows, units, totals, stageDate } = itinerary
  const unit = distanceUnitLabel(units)
  // Bands are found by a row's index, so `line` has to be mapped over this same array, unfiltered
  // and in this order.
  const bands = sectionBands(rows, { singleSectionLabel: itinerary.sectionLabel })
  const columns = printedColumns(eventTypeOf(rows), units)
  // A column that the discipline lacks gives an empty field, so the number of fields does not
  // depend on the event type.
  const textOf = (name: string, row: ItineraryRow) =>
    columns.find((one) => one.name === name)?.text(row) ?? ''

  const line = (row: ItineraryRow, index: number): string => {
    const section = quoted(bandForRow(bands, index)?.label ?? '')
    // One comma before the location and six after it keep the section in the eighth field.
    if (row.rowType === 'service-location') return `,${quoted(row.location)},,,,,,${section}`
    return [
      bare(row.controlId),
      quoted(row.location),
      textOf('ssDistance', row),
      textOf('liaisonDistance', row),
      textOf('totalDistance', row),
      bare(markedTarget(textOf('target', row), row)),
      bare(textOf('first-car', row)),
      section,
    ].join()
  }
  // Lines with fewer values are padded with commas to eight fields: the totals, for example, have
  // a label, a blank, three distances and three blanks.
  return [
    ...(timing ? startSequence(itinerary, timing) : []),
    `${quoted(itinerary.stageName)},,,,,,${quoted(stageDate)},`,
    `${quoted(`Sunrise ${itinerary.sunrise}`)},,,,,,${quoted(`Sunset ${itinerary.sunset}`)},`,
    `TC/SS,LOCATION,SS ${unit},LIAISON ${unit},TOTAL ${unit},TARGET TIME,1ST CAR DUE,SECTION`,
    ...rows.map(line),
    [quoted(dayTotalsLabel(stageDate)), '', ...totalDistances(totals), '', '', ''].join(),
    ['%', '', ...totalShares(totals), '', '', ''].join(),
  ].join('\n')
}
