/*
 * Draws the start sequence of the classes in two forms: a full panel with a table and a summary,
 * and a short header with one text per class. Both end in `drawTimeline`, which adds the bars and
 * their legend. Drawing moves downwards: every part takes its top and returns the bottom at which
 * the next begins. The panel is handed its timing, while the header works it out from the
 * itinerary.
 */
import type { EventInfoTiming } from '@/types/itinerary'
import type { ItineraryDocument } from '@/types/itineraryDocuments'
import { calculateEventInfoTiming } from '@/utils/itinerary/startSequence'
import { timelineBars } from '@/utils/itinerary/timelineBars'
import { gapText } from '../gapText'
import { COLORS, drawEdges, drawText, MARGIN, type Sheet } from './page'

/**
 * Heights of the bands, in points like the rest of the page.
 */
const TITLE = 14
const HEADINGS = 11
const CLASS = 10
const TRACK = 20
const LEGEND = 10
/** Of every further line of the short sequence and the legend, where many classes start. */
const NEXT_LINE = 8
/** A text that would have to be smaller than this share of its size gets a line more. */
const SMALLEST = 0.85

const SEPARATOR = '   |   '

/** Shares of the panel's width. */
const COLUMNS = [0.25, 0.12, 0.1, 0.12, 0.12, 0.12]
/**
 * The order and the count have to match `COLUMNS` and the texts put together for each class, since
 * `cells` pairs them by index.
 */
const HEADING_TEXTS = ['Class', 'Participants', 'Gap (min)', 'Start Time', 'Duration', 'End Time']

/** "45 min", "1 hr" or "1:25". */
export function formatDurationMinutes(minutes: number): string {
  // Rounding comes first, so that 59.6 becomes "1 hr" and not "60 min"; 85 gives "1:25" and 120
  // gives "2 hr".
  const whole = Math.round(minutes)
  if (whole < 60) return `${whole} min`
  const rest = whole % 60
  return rest ? `${Math.floor(whole / 60)}:${String(rest).padStart(2, '0')}` : `${whole / 60} hr`
}

/** When each class starts, as a table and as bars along the time. */
export function drawStartSequence(
  sheet: Sheet,
  itinerary: ItineraryDocument,
  timing: EventInfoTiming,
  top: number,
): number {
  const { pdf, width } = sheet
  const { classes, eventName, gapBetweenClassesMinutes } = itinerary.eventInfo
  let y = top
  // Fills the next band, moves `y` below it and returns the band's top, from which the text is
  // placed. The fill has to come before the text, or it would cover it.
  const line = (height: number, fill: string): number => {
    pdf.box(MARGIN, y, { width, height, fill })
    y += height
    return y - height
  }

  const titleTop = line(TITLE, COLORS.plain) + 2.5
  const title = { size: 8, bold: true }
  // The shares add up to 1, and each `x` is the sum of the shares before it.
  const titles = [
    { text: eventName, x: 0, share: 0.38, align: 'left' },
    { text: `Stage Date: ${itinerary.stageDate}`, x: 0.38, share: 0.35, align: 'left' },
    { text: `Stage Start Time: ${itinerary.stageStartTime}`, x: 0.73, share: 0.27, align: 'right' },
  ] as const
  for (const { text, x, share, align } of titles)
    drawText(sheet, text, MARGIN + 4 + x * width, titleTop, { ...title, align, width: share * width - 8 })

  const cells = (texts: readonly string[], textTop: number, bold: boolean) => {
    let x = MARGIN + 4
    texts.forEach((text, index) => {
      const room = COLUMNS[index]! * width
      const align = index ? 'center' : 'left'
      drawText(sheet, text, x, textTop, { size: 7, bold, align, width: room - 4 })
      x += room
    })
  }
  cells(HEADING_TEXTS, line(HEADINGS, '#e0e0e0') + 1.5, true)
  classes.forEach((entrants, index) => {
    // Matched by id, so the table keeps the order of the itinerary's classes. A class without a
    // timing still gets its line, with dashes and "0 min".
    const timed = timing.classes.find(({ classId }) => classId === entrants.id)
    const texts = [
      entrants.name,
      String(entrants.participantCount),
      gapText(entrants),
      timed?.startTime ?? '--:--',
      formatDurationMinutes(timed?.durationMinutes ?? 0),
      timed?.endTime ?? '--:--',
    ]
    cells(texts, line(CLASS, index % 2 ? COLORS.paper : COLORS.shares) + 1, false)
  })

  const competitors = classes.reduce((sum, { participantCount }) => sum + (participantCount || 0), 0)
  const summary = [
    `Gap: ${gapBetweenClassesMinutes || 0}min`,
    `First: ${timing.firstStartTime}`,
    `Last: ${timing.lastEndTime}`,
    `Sequence: ${formatDurationMinutes(timing.totalSequenceMinutes)}`,
    `Competitors: ${competitors}`,
  ]
  const summaryTop = line(TITLE, '#e8e8e8') + 2.5
  drawText(sheet, summary.join(' | '), MARGIN + 4, summaryTop, { ...title, width: width - 8 })

  y = drawTimeline(sheet, timing, y)
  // The frame comes last because its height is known only now, and so that no band is painted over
  // it.
  pdf.box(MARGIN, top, { width, height: y - top, stroke: COLORS.ink })
  return y + 4
}

/** One line with the first start of each class, and the bars below it. */
export function drawEventInfoHeader(sheet: Sheet, itinerary: ItineraryDocument, y: number): number {
  const { pdf, width } = sheet
  const { eventInfo, stageStartTime } = itinerary
  const timing = calculateEventInfoTiming(eventInfo, stageStartTime)
  // Only an explicit `false` hides a class; an unset flag leaves it among the texts.
  const hidden = new Set(eventInfo.classes.flatMap((one) => (one.showInItinerary === false ? one.id : [])))
  const starts = timing.classes
    .filter(({ classId }) => !hidden.has(classId))
    .map(({ className, startTime }) => `${className || 'Unknown'}: ${startTime}`)

  const room = Math.round(0.68 * width)
  // The size at which a text just fits the room, at most 8. Width grows in proportion to size, so
  // one measurement is enough.
  const size = (text: string) => Math.min(8, (8 * room) / pdf.textWidth(text, { size: 8 }))
  const lines = ['START SEQUENCE: ']
  starts.forEach((start, index) => {
    const longer = `${lines.at(-1)}${index ? SEPARATOR : ''}${start}`
    if (!index || size(longer) >= 8 * SMALLEST) lines[lines.length - 1] = longer
    else lines.push(start)
  })
  const height = TITLE + (lines.length - 1) * NEXT_LINE
  pdf.box(MARGIN, y, { width, height, fill: '#f5f5f5', stroke: COLORS.ink })
  const nameShare = Math.round(0.3 * width)
  const name = { size: 9, bold: true, align: 'left', width: nameShare - 10 } as const
  drawText(sheet, eventInfo.eventName, MARGIN + 5, y + 2, name)
  // All lines share the size of the tightest one. Subtracting 0.56 of it below keeps the text
  // around the middle of its line when it shrinks, and the extra 0.1 of width is slack for a line
  // that fills the room exactly.
  const common = Math.min(...lines.map(size))
  lines.forEach((text, index) =>
    pdf.text(text, MARGIN + nameShare, y + 7 + index * NEXT_LINE - 0.56 * common, {
      size: common,
      align: 'right',
      width: room + 0.1,
    }),
  )
  return drawTimeline(sheet, timing, y + height)
}

function drawTimeline(sheet: Sheet, timing: EventInfoTiming, y: number): number {
  const { pdf, width } = sheet
  pdf.box(MARGIN, y, { width, height: TRACK, fill: '#f9f9f9' })
  const bars = timelineBars(timing)
  // Without bars the empty track stands alone, with no legend or side rules.
  if (!bars.length) return y + TRACK

  const legend = bars.map(({ className, startTime, endTime }) => `${className} ${startTime} - ${endTime}`)
  const longest = Math.max(...legend.map((text) => pdf.textWidth(text, { size: 6 })))
  // How many entries fit side by side if the longest may shrink to `SMALLEST`, with 6 points
  // between them. At least one, or the division below would be by zero.
  const fitting = Math.max(1, Math.floor(width / (SMALLEST * longest + 6)))
  const lines = Math.ceil(bars.length / fitting)
  // Spreads the entries evenly. With a width of 500 and a longest text of 120, four fit; six bars
  // then take two lines of three, not four and two.
  const columns = Math.ceil(bars.length / lines)
  const share = width / columns
  const height = TRACK + LEGEND + (lines - 1) * NEXT_LINE

  pdf.box(MARGIN, y + TRACK, { width, height: height - TRACK, fill: COLORS.plain })
  const room = width - 16
  bars.forEach(({ className, ...bar }, index) => {
    // `left` and `width` of a bar are shares of the track, which is inset by 8 points on both
    // sides.
    const left = MARGIN + 8 + bar.left * room
    // A very short class keeps a visible bar of 2 points. Up to 25 points a bar goes without its
    // name, which then stands in the legend only.
    const length = Math.max(2, bar.width * room)
    pdf.box(left, y + 4, { width: length, height: 12, fill: '#4a90d9' })
    if (length > 25)
      drawText(sheet, className, left + 1, y + 6.5, {
        size: 6,
        bold: true,
        color: COLORS.paper,
        width: length - 2,
      })
    // The legend is filled line by line, in the order of the bars.
    const x = MARGIN + (index % columns) * share + 3
    const line = y + TRACK + 1.5 + Math.floor(index / columns) * NEXT_LINE
    drawText(sheet, legend[index]!, x, line, { size: 6, align: 'left', width: share - 6 })
  })
  // Drawn after the fills, which would otherwise cover the inner half of the rules.
  drawEdges(sheet, y, height, { left: 1, right: 1 })
  return y + height
}
