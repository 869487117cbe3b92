import type { EventType, ItineraryRow, ItineraryValidation, ItineraryWarning } from '@/types/itinerary'

export const NO_VALIDATION: Readonly<ItineraryValidation> = {
  isComplete: false,
  hasSSStart: false,
  hasSSEnd: false,
  hasTC: false,
  warnings: [],
}

/** How each discipline speaks of stages. */
export function stageWords(eventType: EventType | undefined): {
  stage: string
  finish: string
  start: string
} {
  return eventType === 'CrossCountry'
    ? { stage: 'Selective Section', finish: 'ASS', start: 'DSS' }
    : { stage: 'Special Stage', finish: 'finish', start: 'start' }
}

interface Numbered {
  row: ItineraryRow
  number: number
}

/** Whether every stage has its start and its finish. */
export function validateItinerary(rows: readonly ItineraryRow[]): ItineraryValidation {
  const open: Numbered[] = []
  const orphans: Numbered[] = []
  let starts = 0
  let finishes = 0
  let merged = 0
  for (const row of rows) {
    if (row.rowType === 'dss') {
      starts++
      if (row.t_mergedStage) merged++
      else open.push({ row, number: starts })
    } else if (row.rowType === 'ass') {
      finishes++
      if (!open.pop()) orphans.push({ row, number: finishes })
    }
  }

  const { stage, finish, start } = stageWords(rows[0]?.t_eventType)
  const warning = (message: string, row: ItineraryRow): ItineraryWarning => ({
    message,
    rowId: row.id || undefined,
    waypointId: row.waypointId || undefined,
    controlId: row.controlId || undefined,
  })
  const warningDetails = [
    ...open.map(({ row, number }) => warning(`${stage} ${number} has no ${finish}`, row)),
    ...orphans.map(({ row, number }) => warning(`${stage} ${finish} ${number} has no ${start}`, row)),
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
