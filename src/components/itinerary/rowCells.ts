/*
 * Turns one row of the itinerary into the cells of a table line, with their texts, classes, titles
 * and what an editor begins with. `rowCells` chooses the columns by the type of event and leaves
 * speed, target and due times to the helpers above it. The order of its result is the order of the
 * columns. Where a row leaves a cell out, another one spans its place, so that the line keeps the
 * table's width.
 */
import { t } from '@/configs/i18nPage'
import type { Waypoint } from '@/model/types'
import type { DueColumn, EventType, ItineraryRow } from '@/types/itinerary'
import { editedText, speedText, type EditedColumn } from '@/utils/itinerary/cellEdits'
import { standardDueTime } from '@/utils/itinerary/columns'

export interface Cell {
  text: string
  column?: EditedColumn
  /** What its editor begins with, where it can be typed in. */
  edited?: string
  classes?: Record<string, boolean | undefined>
  title?: string
  placeholder?: string
  /** How many columns it takes. */
  span?: number
}

/** The table that the row stands in. */
export interface RowPlace {
  eventType: EventType
  dueColumns: readonly DueColumn[]
  /** Columns of the table. */
  width: number
  /** Everything is due after the first row, so a time that is missing there is marked. */
  isFirst: boolean
}

/**
 * "0:05" becomes "(0:05)"; null and empty text give an empty string, without a bare pair of
 * brackets.
 */
const bracketed = (text: string | null, isBracketed: boolean): string =>
  text && isBracketed ? `(${text})` : text || ''

function figure(value: number | null, isBracketed: boolean): string {
  const text = value?.toFixed(2) ?? ''
  // The rounded text is tested, not the value: 0.004 becomes "0.00" and is left blank like a plain
  // zero. In brackets a zero does show, as "(0.00)", while null stays blank either way.
  return Number(text) || isBracketed ? bracketed(text, isBracketed) : ''
}

/** Rows that nobody is due at. */
const UNTIMED: ReadonlySet<string> = new Set([
  'refuel',
  'refuel-info',
  'neutralization',
  'depart-transfer',
  'remote-service',
  'pc',
])

function speedCell(row: ItineraryRow, edited: string | undefined): Cell {
  const { stageSpeedOverride } = row
  // Compared with undefined because an empty string is still a cell that can be typed in, only
  // with nothing in it yet.
  if (edited === undefined) return { text: '' }
  return {
    column: 'speed',
    edited,
    text: speedText(row),
    classes: { box: true, needed: !stageSpeedOverride },
    title: stageSpeedOverride ? t('Manually set - click to edit') : t('Default speed - click to override'),
  }
}

function targetTitle({ targetTimeSource }: ItineraryRow, isCrossCountry: boolean): string | undefined {
  switch (targetTimeSource) {
    case 'header':
      return t("From the roadbook: this section's TIME ALLOWED in its section header. Change it there.")
    case 'hold':
      return t("The zone exit's hold: the Target time in its Time Control dialog. Change it there.")
    case 'typed':
      return t('Typed here. Enter h:mm (0:05 for 5 min, 1:30 for 90 min); clear it to fall back to the pace.')
    case 'pace':
      return isCrossCountry
        ? t('Nothing states a time for this leg, so it is timed at the pace. Type h:mm here to set one.')
        : t(
            'Nothing states a time for this leg, so it is timed at the pace. Set TIME ALLOWED in the section header.',
          )
    default:
      return isCrossCountry ? t('Enter time as h:mm (e.g., 0:05 for 5 min, 1:30 for 90 min)') : undefined
  }
}

function targetCell(row: ItineraryRow, edited: string | undefined, isCrossCountry: boolean): Cell {
  const { rowType, customAllotedTime, targetTimeFixed } = row
  // Goes only into the cells that take a typed time. Arrivals and fixed targets return without it
  // and so name no column to edit.
  const own = { column: 'target' as const, edited }
  if (rowType === 'ass')
    return {
      text: t('expected time of arrival'),
      classes: { arrival: true },
      span: isCrossCountry ? 2 : undefined,
    }
  // Stands before the case of `dss`, so a start whose target is fixed shows the stated time and
  // not the buffer to click on.
  if (targetTimeFixed) {
    // As the documents print it. The time at the pace has no column of its own in a road rally.
    const stated = isCrossCountry ? customAllotedTime : (row.t_targetTime ?? customAllotedTime)
    const title = targetTitle(row, isCrossCountry)
    // Faint follows `customAllotedTime` alone: a road rally's row with only a `t_targetTime` of
    // "0:12" shows that time, but faintly.
    return { text: stated ?? '', title, classes: { faint: !customAllotedTime } }
  }
  // Reads "(0:05)" with a buffer of 0:05 and "(h:mm)" without one. It comes before the test of
  // `edited`, so a start shows its buffer in any case.
  if (rowType === 'dss')
    return {
      ...own,
      text: `(${customAllotedTime || 'h:mm'})`,
      classes: { strong: true },
      title: t('Click to edit buffer time'),
    }
  if (edited === undefined) return { text: '' }
  return {
    ...own,
    text: customAllotedTime ?? '',
    placeholder: 'h:mm',
    classes: { box: true, needed: !customAllotedTime, strong: true },
    title: targetTitle(row, isCrossCountry),
  }
}

function dueCell(row: ItineraryRow, column: DueColumn, isFirst: boolean): Cell {
  const time = standardDueTime(row, column)
  // One flag of the row puts the brackets on the times of all its due columns.
  if (time) return { text: bracketed(time, row.firstBikeDueParenthesized) }
  // A refuelling row, for one, stays blank here, while a control without a time shows dashes.
  return { text: UNTIMED.has(row.rowType) ? '' : '--:--', classes: { faint: true, missing: isFirst } }
}

/** What a row of the itinerary shows, from left to right. */
export function rowCells(row: ItineraryRow, waypoint: Waypoint | undefined, place: RowPlace): Cell[] {
  const { rowType } = row
  const { eventType, dueColumns, width, isFirst } = place
  const edited = (column: EditedColumn) => editedText(row, column, waypoint, eventType)
  const location: Cell = {
    text: row.location,
    title: row.location,
    column: 'location',
    edited: edited('location'),
  }
  // The blank cell stands in the first column and the name takes the rest: in a table of 12
  // columns it spans 11.
  if (rowType === 'service-location')
    return [{ text: '' }, { ...location, classes: { name: true }, span: width - 1 }]

  const isCrossCountry = eventType === 'CrossCountry'
  const isStart = rowType === 'dss'
  const isFinish = rowType === 'ass'
  const strong = isStart || isFinish
  const legTime: Cell = {
    text: bracketed(row.allotedTime, row.allotedTimeParenthesized),
    classes: { italic: row.isExpectedArrival, strong: isStart || rowType === 'refuel' },
  }
  // Built for every row that gets this far, but used only at the start of a cross-country stage.
  const maximum: Cell = {
    text: bracketed(row.maxTime, row.maxTimeParenthesized),
    column: 'max',
    edited: edited('max'),
    placeholder: 'h:mm',
    classes: { box: true, needed: !row.maxTime, strong: true },
  }
  // With two due columns a cross-country line fills 12 columns: five up to the total distance,
  // then speed, leg time, target, the two due times, estimated time and maximum. A road rally has
  // neither speed, leg time nor the last two, which makes 8. A column added here has to be matched
  // in the table's headings and in `width`.
  return [
    { text: row.controlId, column: 'control', edited: edited('control'), classes: { strong, control: true } },
    { ...location, classes: { strong, italic: row.isItalic, name: true } },
    { text: figure(row.ssDistanceKm, row.ssDistanceParenthesized), classes: { strong: isFinish } },
    { text: figure(row.liaisonDistanceKm, row.liaisonDistanceParenthesized) },
    { text: figure(row.totalDistanceKm, row.totalDistanceParenthesized), classes: { strong: isFinish } },
    ...(isCrossCountry ? [speedCell(row, edited('speed'))] : []),
    // The words about a finish take the room of its leg's time too.
    ...(isCrossCountry && !isFinish ? [legTime] : []),
    targetCell(row, edited('target'), isCrossCountry),
    ...dueColumns.map((column) => dueCell(row, column, isFirst)),
    ...(isCrossCountry
      ? [
          { text: (isStart && row.estimatedTime) || '', classes: { strong: true } },
          isStart ? maximum : { text: '' },
        ]
      : []),
  ]
}
