/*
 * Builds the tables of keys and mouse actions that a shortcut list shows, on screen and in print.
 * Each section is a title with rows, and each row a flat run of caps, signs and texts that is read
 * from left to right. The sections are put together once, when the module loads, and both column
 * layouts share the same section objects. The number pad stands apart from these columns and is
 * exported by itself.
 */
import { IS_MAC } from '@/constants'

/** A key cap, a sign between two of them, or a text within the row. */
export type ShortcutPiece = { key: string } | { sign: '+' | '/' } | { text: string }

export interface ShortcutSection {
  title: string
  /** A line of plain text in place of a heading. */
  isPlain?: boolean
  rows: ShortcutPiece[][]
}

/**
 * Modifier names follow the platform, so the rows below hold the finished word and need no further
 * choice.
 */
const COMMAND = IS_MAC ? 'Cmd' : 'Ctrl'
const OPTION = IS_MAC ? 'Opt' : 'Alt'

/** "+" and "/" in the keys are the signs between them. */
function row(keys: string[], action: string): ShortcutPiece[] {
  // row(['Shift', '+', 'Up', 'Down'], 'Pitch') gives the cap Shift, the sign +, the caps Up and
  // Down, then the text Pitch. A plus or slash therefore can't be shown as a cap through this
  // function.
  const pieces = keys.map((key): ShortcutPiece => (key === '+' || key === '/' ? { sign: key } : { key }))
  return action ? [...pieces, { text: action }] : pieces
}

const ARROWS = ['Left', 'Up', 'Down', 'Right']

const general: ShortcutSection = {
  title: 'General',
  rows: [row(['Delete'], 'Delete'), row(['Esc'], 'Close, Deselect'), row(['Right-Click'], 'Context Menu')],
}

/**
 * In the zoom rows "-" and "=" become caps, and only the "/" between them becomes a sign.
 */
const map: ShortcutSection = {
  title: 'Map',
  rows: [
    row(['-', '/', '='], 'Zoom -/+'),
    row(['Shift', '+', '-', '/', '='], 'Zoom -/+'),
    row(ARROWS, 'Pan'),
    row(['Shift', '+', 'Left', 'Right'], 'Rotate'),
    row(['Shift', '+', 'Up', 'Down'], 'Pitch'),
    row(['Shift', '+', '<', '>'], 'Select Range'),
    row(['R'], 'North Up, No Tilt'),
    row(['N'], 'North Up'),
    row(['Z'], 'Zoom To Fit'),
    row(['M'], 'Full Screen Map'),
  ],
}

/**
 * The last row joins three results of row() into one, so texts stand between its caps and not only
 * at the end.
 */
const mouse: ShortcutSection = {
  title: 'Mouse',
  rows: [
    row(['Click'], 'Add a trackpoint'),
    row([OPTION, '+', 'Click'], 'Add a waypoint'),
    row([COMMAND, '+', 'Click'], 'To follow roads'),
    row([COMMAND, '+', OPTION, '+', 'Click'], 'w/text'),
    row(['Dbl-Click'], 'Show in roadbook'),
    row(['Shift', '+', 'Click'], 'Select range'),
    [
      ...row([COMMAND, '+', 'Mouse'], 'To Adjust Map Tilt and Rotate Hold'),
      ...row(['Right-Click'], 'To Adjust Map Tilt and Rotate'),
      ...row(['Right-Click'], 'To Snap to Roads'),
    ],
  ],
}

const tulip: ShortcutSection = {
  title: 'Tulip',
  rows: [
    row(['4'], 'Draw a 4-way intersection'),
    row(['T'], 'Draw a "T" intersection'),
    row(['Y'], 'Draw a "Y" intersection'),
    row([OPTION, '+', 'Wheel'], '+/- Handles'),
  ],
}

/**
 * Its second row is written out by hand, because row() can put a text only behind the keys.
 */
const moveObject: ShortcutSection = {
  title: 'Move Object',
  isPlain: true,
  rows: [row(ARROWS, 'Move 1 pixel'), [{ text: 'Hold' }, { key: 'Shift' }, { text: 'to move 10 pixels' }]],
}

/** Shown with the grid of keys beneath it. */
export const numberPad = {
  title: 'Number Pad',
  text: 'Use number pad to add roads',
  keys: ['7', '8', '9', '4', '5', '6', '1', '2', '3'],
  /** Adds no road: the track comes from there. */
  idle: '2',
}

/**
 * Both layouts have three columns. The screen leaves its last one empty, while print moves the
 * tulip and move sections there.
 */
export const screenColumns = [[general, map], [mouse, tulip, moveObject], []]
export const printColumns = [[general, map], [mouse], [tulip, moveObject]]
