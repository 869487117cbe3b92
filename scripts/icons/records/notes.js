/** The words of a cross-country roadbook, in the short forms that crews know. */
import { draw, mirror } from '../draw.js'
import { icon } from '../icon.js'
import { letter } from '../letters.js'

/** A short form alone. @param {string} short */
const word = (short, color = '#000') =>
  letter(short, { w: 136, h: 72, weight: [0, 16, 14, 12][short.length], color })

/** @type {[name: string, drawing: string, more?: Record<string, unknown>][]} */
const table = [
  ['Left', word('L')],
  ['Right', word('R')],
  ['Keep To The Left', word('kpL')],
  ['Keep To The Right', word('kpR')],
  ['Keep Straight', word('kpS')],
  ['On Left', word('onL')],
  ['On Right', word('onR')],
  ['Left Then Right', word('L-R')],
  ['Right Then Left', word('R-L')],
  ['In / Into', word('IN')],
  ['Rejoin', word('RP')],
  ['Between', word('BTW')],
  ['At', word('A')],
  [
    'During',
    draw(
      'line M12 10V64M132 10V64M14 37H108',
      'solid M104 20L130 37L104 54Z',
      letter('km', { x: 72, y: 108, w: 74, h: 44, weight: 10 }),
    ),
  ],
  ['Always', word('TJS')],
  ['And / Next', word('ET', '#44B973'), { double_note: true }],
  ['Many', word('NBX')],
  ['Alternance', word('ALT')],
  ['Imperative', word('IMP')],
  ['Bad', word('MVS')],
  ['Track / Piste', word('P')],
  ['Principal Track / Piste', word('PP')],
  ['Parallel Track / Piste', word('P//')],
  ['Road', word('RO')],
  ['Off Track', word('HP')],
  ['Follow Principal Track / Piste', word('FPP')],
  ['Follow Track / Piste', word('FP')],
  ['Follow Road', word('FRO')],
  ['Sandy', word('SA')],
  ['Gravel', word('GV')],
  ['Stone / Stony', word('CX')],
  ['Ruts', word('ORN')],
  ['Vegetation', word('VG')],
  ['Dune', word('DN')],
  ['Many Dunes', word('DNX')],
  ['Small Dune / Dunette', word('DNT')],
  ['Dunes Difficulty Level 1', word('L1')],
  ['Dunes Difficulty Level 2', word('L2')],
  ['Dunes Difficulty Level 3', word('L3')],
  [
    'Twisty / Sinuous',
    '<path stroke-width="12" d="M72 134C72 112 32 114 32 92C32 70 112 74 112 50C112 28 72 32 72 10"/>',
  ],
]

/** On a tulip these marks are red and have pictures of their own. */
const marks = (/** @type {Record<string, string>} */ tulipVersions) => [
  icon(
    'Quit / Leave (Black In Description)',
    draw('bold M40 134V24', 'bold M40 92C40 60 72 58 104 58M88 38L110 58L88 78'),
    { tulipVersionId: tulipVersions.leave },
  ),
  icon(
    'Less Visible (Black In Description)',
    '<path stroke-width="11" stroke-dasharray="4 20" d="M40 134C40 84 104 84 104 10"/>',
    { tulipVersionId: tulipVersions.lessVisible },
  ),
  icon('Narrow (Black In Description)', 'bold M26 128V102L54 84V60L26 42V16M118 128V102L90 84V60L118 42V16', {
    tulipVersionId: tulipVersions.narrow,
  }),
]

/**
 * Drawn once for the right and mirrored for the left, so the two can't drift apart. The stem
 * stands at x 72, the middle, and therefore stays put when mirrored. The diagonal ends at 112,38,
 * inside the arrowhead: the middle of the head's base is at 104,46 and its tip at 126,24. That
 * overlap hides the end of the stroke; a shorter line would show a gap, and a much longer one
 * would blunt the tip. Nothing in it depends on the caller, so it lives outside notes(), which
 * needs the tulip ids for its marks.
 */
const turnOff = draw('<path stroke-width="12" d="M72 132V78L112 38"/>', 'solid M126 24L120 62L88 30Z')

/** @param {Record<string, string>} tulipVersions */
export const notes = (tulipVersions) => [
  ...table.map(([name, drawing, more]) => icon(name, drawing, more)),
  ...marks(tulipVersions),
  icon('Bear Right', turnOff),
  icon('Bear Left', mirror(turnOff)),
  icon(
    'Until',
    draw(
      '<path stroke-width="12" d="M10 72H96"/>',
      'solid M118 72L84 46V98Z',
      '<path stroke-width="12" d="M128 28V116"/>',
    ),
  ),
]
