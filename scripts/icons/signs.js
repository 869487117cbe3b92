/** The shapes that signs, boards and codes are made of. */
import { colours, draw } from './draw.js'
import { letter } from './letters.js'

/** A speed limit. @param {number} speed */
export const speedLimit = (speed) =>
  draw('red O 72 72 68', 'gap O 72 72 53') +
  letter(String(speed), { w: speed < 100 ? 74 : 88, h: 54, weight: 11 })

/** The limit ends: the same figure, struck through. @param {number} speed */
export const endSpeedLimit = (speed) =>
  draw('box O 72 72 64') +
  letter(String(speed), { w: speed < 100 ? 74 : 84, h: 52, weight: 10, color: '#7a7d80' }) +
  draw('line M104 26L28 102M116 42L44 114')

/** A danger sign of the road. @param {string} inner */
export const warning = (inner) =>
  `<path stroke="${colours.red}" stroke-width="13" fill="#fff" d="M72 15L136 125H8Z"/>` + draw(inner)

/** @param {string} inner @param {boolean} [struck] */
export const prohibition = (inner, struck = false) =>
  draw('red O 72 72 68', 'gap O 72 72 54', inner, ...(struck ? ['red-bold M32 32L112 112'] : []))

/** What the driver must do, white on blue. @param {string} inner */
export const mandatory = (inner) => draw('blue O 72 72 68', inner)

/** A service or a place, white on blue. @param {string} inner */
export const information = (inner) => draw('blue R 8 8 128 128 14', inner)

/** A board of the organiser beside the road. @param {string} colour @param {string} inner */
export const board = (colour, inner) => draw(`${colour}-box R 8 8 128 128 16`, inner)

/** A zone's end: its board without colour, struck through. @param {string} inner */
export const ended = (inner) =>
  draw(
    'box R 8 8 128 128 16',
    inner,
    '<path stroke="#fff" stroke-width="24" d="M122 22L22 122"/>',
    'bold M122 22L22 122',
  )

/** A control that goes by its letters. @param {string} text @param {string} colour */
export const code = (text, colour) =>
  board(colour, letter(text, { w: 108, h: 62, weight: text.length > 2 ? 11 : 13 }))

/** A waypoint of the navigation device: its kind's letter in the colour of its circles. */
export const waypoint = (/** @type {string} */ kind, /** @type {string} */ colour) =>
  `<circle cx="72" cy="72" r="63" fill="${colour}"/>` +
  letter('WP', { y: 38, w: 44, h: 26, weight: 6 }) +
  letter(kind, { y: 86, w: 60, h: 58, weight: 13 })

/** A speed sign in the corner of another sign. */
export const withSpeed = (/** @type {string} */ drawing) =>
  draw(drawing, '<circle cx="112" cy="112" r="24" fill="#fff" stroke="#e2231a" stroke-width="10"/>')
