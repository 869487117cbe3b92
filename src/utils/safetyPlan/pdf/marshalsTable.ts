import type { MarshalRosterLine } from '../document/types'
import { INK, LABEL, line, MARGIN, rule, type Sheet } from './sheet'

const COLUMNS = [
  ['ROLE', 'role', 0.17],
  ['NAME', 'name', 0.2],
  ['CALL SIGN', 'callSign', 0.15],
  ['PHONE', 'phone', 0.15],
  ['WHATSAPP', 'whatsapp', 0.15],
  ['EMAIL', 'email', 0.18],
] as const

const HEAD = 22
/** Below this height nobody can read a row. */
const SMALLEST_ROW = 4.2
const LARGEST_ROW = 12

/** The room that a page keeps for its marshals. */
export const rosterRoom = (marshals: number): number => (marshals ? 26 + 9 * Math.min(marshals, 14) : 0)

/** Everybody at the post, in smaller rows the more they are. The asset summary names them all again. */
export function marshalsTable(
  sheet: Sheet,
  top: number,
  bottom: number,
  roster: readonly MarshalRosterLine[],
): void {
  const { content } = sheet
  const room = bottom - top - HEAD
  const height = Math.min(LARGEST_ROW, Math.max(SMALLEST_ROW, room / roster.length))
  const size = Math.min(8, Math.max(3.6, 0.7 * height))
  const fitting = Math.max(1, Math.floor(room / height + 0.01))
  const shown = roster.length > fitting ? roster.slice(0, fitting - 1) : roster

  line(sheet, `MARSHALS · ${roster.length}`, MARGIN, top, content, { size: 8, bold: true })
  let x = MARGIN
  for (const [label, field, share] of COLUMNS) {
    const width = share * content - 2
    line(sheet, label, x + 1, top + 12, width, { size: 5.5, bold: true, color: LABEL })
    shown.forEach((marshal, index) => {
      const y = top + HEAD + index * height + (height - size * 1.3) / 2
      // Half an address reaches nobody.
      line(sheet, marshal[field], x + 1, y, width, {
        size,
        bold: field === 'role',
        smallest: Math.min(1, 4 / size),
      })
    })
    x += share * content
  }
  rule(sheet, MARGIN, top + 20, content, 0.8, INK)
  shown.forEach((_, index) => rule(sheet, MARGIN, top + HEAD + (index + 1) * height, content, 0.3))
  const left = roster.length - shown.length
  if (!left) return
  const y = top + HEAD + shown.length * height
  line(sheet, `… and ${left} more, in the asset summary`, MARGIN + 1, y, content, { size, color: LABEL })
}
