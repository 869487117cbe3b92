import type { Waypoint } from '@/model/types'
import { areaOf, boxAround, freeBoxes, nearestPlace, type Box } from '../measure/boxes'
import { isCode } from '../measure/iconBox'
import { CLOSE_LINES, LEGIBLE } from './flow'
import { heightOf, leastLineHeight, measure, wrap } from '../measure/textMeasure'
import { drawsMarker } from '../etMarkers/etMarkers'

/** What other notes get at the foot of the cell, and a code in its corner. */
const TEXT_HEIGHT = 30
const ICON_HEIGHT = 40
const MOST_HEIGHT = 60
const CODE_SIZE = 78
/** A crew can read markers whose lines are as high as this. */
const MARKER_LINE = 14
/** One or two markers stay larger than that beside notes of any length. */
const LARGE_MARKER_LINE = 24
/** With less than this share of the room that they need, other notes lie over each other. */
const FULL = 0.6

interface Need {
  /** How many markers there are. */
  count: number
  /** What the other notes need to be read, but for a code. */
  othersArea: number
}

/** The room for distance markers: what else stands in the notes has to be readable too. */
export function markersRoom(
  { notes }: Waypoint,
  { count, othersArea }: Need,
  area: Box,
  taken: readonly Box[],
): { area: Box; code?: Box } {
  const codes = notes.elements.filter((element) => element.type === 'Icon' && isCode(element))
  const others = notes.elements.filter((element) => !drawsMarker(element) && !codes.includes(element))
  const code = codes.length ? codeBox(area, taken) : undefined
  if (!others.length && !notes.sign) return { area, code }

  const over = code ? [...taken, code] : taken
  const texts = others.reduce(
    (sum, one) => sum + (one.type === 'Text' ? heightAt(LEGIBLE, one.text, area) : 0),
    0,
  )
  const hasPicture = notes.sign || others.some(({ type }) => type === 'Icon')
  const besideMarkers = (line: number) => area.bottom - area.top - count * line
  const usual = Math.max(MOST_HEIGHT, besideMarkers(LARGE_MARKER_LINE))
  const least = hasPicture ? ICON_HEIGHT : TEXT_HEIGHT
  let height = Math.max(least, Math.min(MOST_HEIGHT, besideMarkers(MARKER_LINE), texts))
  const isEnough = () => {
    const share = freeArea({ ...area, top: area.bottom - height }, over) / othersArea
    return share >= (code || height < usual ? 1 : FULL)
  }
  while (height < besideMarkers(MARKER_LINE) && !isEnough()) height += 2
  return { area: { ...area, bottom: area.bottom - height }, code }
}

/** The height of a text's lines that are as long as the cell is wide. */
function heightAt(fontSize: number, text = '', { left, right }: Box): number {
  const measured = measure(text)
  const { lines } = wrap(measured, (right - left) / fontSize)
  return heightOf(measured, lines, Math.max(CLOSE_LINES, leastLineHeight(text))) * fontSize
}

/** A code stands in the corner, or as near to it as the row leaves it room. */
function codeBox(area: Box, taken: readonly Box[]): Box {
  const corner = { x: area.right - CODE_SIZE / 2, y: area.bottom - CODE_SIZE / 2 }
  const size = { width: CODE_SIZE, height: CODE_SIZE }
  return boxAround(nearestPlace(freeBoxes(area, taken), size, corner) ?? corner, CODE_SIZE)
}

/** How much of the cell's foot is left beside what the row prints there. */
function freeArea(foot: Box, taken: readonly Box[]): number {
  const inFoot = (one: Box) => ({
    left: Math.max(foot.left, one.left),
    top: Math.max(foot.top, one.top),
    right: Math.min(foot.right, one.right),
    bottom: Math.min(foot.bottom, one.bottom),
  })
  return taken.reduce((left, one) => left - areaOf(inFoot(one)), areaOf(foot))
}
