/*
 * Pairs stage starts with finishes in one pass over the rows, and words a warning for each one
 * left alone. Starts wait on a stack until a finish takes the latest; a merged row is start and
 * finish at once and never waits. Numbers are counted from the rows' order, not read from their
 * control names.
 */
import { phrase, type Translate } from '@/configs/i18n'
import type { EventType, ItineraryRow, ItineraryValidation, ItineraryWarning } from '@/types/itinerary'

export const NO_VALIDATION: Readonly<ItineraryValidation> = {
  isComplete: false,
  hasSSStart: false,
  hasSSEnd: false,
  hasTC: false,
  warnings: [],
}

/** How each discipline speaks of stages. */
const MESSAGES: Readonly<Record<EventType, { noFinish: string; noStart: string }>> = {
  CrossCountry: {
    noFinish: phrase('Selective Section {{n}} has no ASS'),
    noStart: phrase('Selective Section ASS {{n}} has no DSS'),
  },
  StageRally: {
    noFinish: phrase('Special Stage {{n}} has no finish'),
    noStart: phrase('Special Stage finish {{n}} has no start'),
  },
}

interface Numbered {
  row: ItineraryRow
  number: number
}

/** Further parts belong to the stage that the first one starts. */
const isFurtherPart = ({ ssPart = '' }: ItineraryRow): boolean => ssPart > 'A'

/** Whether every stage has its start and its finish. */
export function validateItinerary(rows: readonly ItineraryRow[], translate: Translate): ItineraryValidation {
  const open: Numbered[] = []
  const orphans: Numbered[] = []
  let starts = 0
  let finishes = 0
  let merged = 0
  for (const row of rows) {
    if (row.rowType === 'dss') {
      // A second part doesn't raise the count, so a warning about it names the stage it belongs
      // to.
      if (!isFurtherPart(row)) starts++
      if (row.t_mergedStage) merged++
      else open.push({ row, number: starts })
    } else if (row.rowType === 'ass') {
      // With two starts before one finish, the finish takes the second, and the first is reported
      // as stage 1 without a finish.
      const start = open.pop()
      // A finish without a start counts as a stage, which also gives it its number; the finish of
      // a further part was counted with the first.
      if (!start || !isFurtherPart(start.row)) finishes++
      if (!start) orphans.push({ row, number: finishes })
    }
  }

  // The first row decides the wording for all; without rows there is nothing to warn of, but the
  // result is still incomplete, as no start was counted.
  const { noFinish, noStart } = MESSAGES[rows[0]?.t_eventType ?? 'StageRally']
  const warning = (text: string, { row, number }: Numbered): ItineraryWarning => ({
    message: translate(text, { n: number }),
    rowId: row.id || undefined,
    waypointId: row.waypointId || undefined,
    controlId: row.controlId || undefined,
  })
  const warningDetails = [
    ...open.map((start) => warning(noFinish, start)),
    ...orphans.map((finish) => warning(noStart, finish)),
  ]
  const hasSSStart = starts > 0
  const hasSSEnd = finishes + merged > 0
  return {
    isComplete: !warningDetails.length && hasSSStart && hasSSEnd,
    hasSSStart,
    hasSSEnd,
    hasTC: rows.some(({ rowType }) => rowType === 'control'),
    warnings: warningDetails.map(({ message }) => message),
    warningDetails,
  }
}
