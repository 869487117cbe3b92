/** The shapes that signs, boards and codes are made of. */
import { colours, draw } from './draw.js'
import { letter } from './letters.js'

/** A speed limit. @param {number} speed */
export const speedLimit = (speed) =>
  draw('red O 72 72 68', 'gap O 72 72 53') +
  letter(String(speed), { w: speed < 100 ? 74 : 88, h: 54, weight: 11 })

/** The limit ends: struck out, with a faint figure, or a crew takes it for a limit. @param {number} speed */
export const endSpeedLimit = (speed) =>
  draw('gap O 72 72 64') +
  letter(String(speed), {
    w: speed < 100 ? 82 : 98,
    h: speed < 10 ? 64 : 50,
    weight: 11,
    color: '#74787d',
  }) +
  draw('line O 72 72 64M117 27L27 117')

/** A danger sign of the road. @param {string} inner */
export const warning = (inner) =>
  `<path stroke="${colours.red}" stroke-width="13" fill="#fff" d="M72 15L136 125H8Z"/>` + draw(inner)

/** @param {string} inner @param {boolean} [struck] */
export const prohibition = (inner, struck = false) =>
  draw(
    'red O 72 72 68',
    'gap O 72 72 54',
    inner,
    ...(struck ? ['<path stroke="#e2231a" stroke-width="11" d="M32 32L112 112"/>'] : []),
  )

/** What the driver must do, white on blue. @param {string} inner */
export const mandatory = (inner) => draw('blue O 72 72 68', inner)

/** A service or a place, white on blue. @param {string} inner */
export const information = (inner) => draw('blue R 8 8 128 128 14', inner)

/** White instead of black, for a dark ground. @param {string} drawing @param {string} ground */
const inWhite = (drawing, ground) =>
  `<g stroke="#fff">${draw(drawing).replace(/#000|#fff/g, (ink) => (ink === '#000' ? '#fff' : ground))}</g>`

const dark = ['red', 'blue', 'green']

/** A board of the organiser beside the road. @param {string} colour @param {string} inner */
export const board = (colour, inner) =>
  draw(`${colour}-box R 8 8 128 128 16`, dark.includes(colour) ? inWhite(inner, colours[colour]) : inner)

/** A zone's end: the sandy ground of all end boards, struck through. @param {string} inner */
export const ended = (inner) =>
  draw(
    'sand-box R 8 8 128 128 16',
    inner,
    `<path stroke="${colours.sand}" stroke-width="20" stroke-linecap="butt" d="M120 24L24 120"/>`,
    'line M122 22L22 122',
  )

/** A control that goes by its letters. @param {string} text @param {string} colour */
export const code = (text, colour) =>
  board(colour, letter(text, { w: 108, h: 62, weight: text.length > 2 ? 11 : 13 }))

/** A waypoint of the navigation device: its kind's letter in the colour of its circles. */
export const waypoint = (/** @type {string} */ kind, /** @type {string} */ colour) =>
  `<circle cx="72" cy="72" r="63" fill="${colour}"/>` +
  letter('WP', { y: 38, w: 44, h: 26, weight: 6 }) +
  letter(kind, { y: 86, w: 60, h: 58, weight: 13 })

/** Two controls in one place. */
export const twoCodes = (
  /** @type {[text: string, colour: string]} */ [text, colour],
  /** @type {[text: string, colour: string]} */ [below, colourBelow],
) =>
  draw(
    `${colour} R 8 8 128 128 16`,
    `${colourBelow} M8 72H136V120A16 16 0 0 1 120 136H24A16 16 0 0 1 8 120Z`,
    'line R 8 8 128 128 16M8 72H136',
  ) +
  letter(text, { y: 41, w: 90, h: 44, weight: 10 }) +
  letter(below, { y: 104, w: 90, h: 44, weight: 10 })
