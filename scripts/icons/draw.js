/**
 * The notation that the pictures are drawn in: one line a part, a paint and a path on a field of
 * 144 by 144. Besides the commands of SVG a path knows `O cx cy r`, a circle, and
 * `R x y w h r`, a box with round corners.
 */
import { short } from './letters.js'

export const colours = {
  white: '#fff',
  red: '#e2231a',
  yellow: '#ffd500',
  orange: '#f7941d',
  green: '#1a9e4b',
  blue: '#0b63b5',
  cyan: '#8ee3f5',
  pink: '#f580eb',
  magenta: '#ff20fb',
  grey: '#a7a9ac',
  sand: '#e9c46a',
  brown: '#8a5a2b',
}

/** Without a line; the width too, since some programs count it into the shape's size all the same. */
const flat = 'stroke="none" stroke-width="0"'

/** @type {Record<string, string>} */
const paints = {
  line: '',
  fine: 'stroke-width="5"',
  bold: 'stroke-width="14"',
  dots: 'stroke-dasharray=".1 16"',
  dash: 'stroke-dasharray="16 16"',
  solid: `fill="#000" ${flat}`,
  box: 'fill="#fff"',
  gap: `fill="#fff" ${flat}`,
  cut: 'stroke="#fff"',
  ...Object.fromEntries(
    Object.entries(colours).flatMap(([name, value]) => [
      [name, `fill="${value}" ${flat}`],
      [`${name}-line`, `stroke="${value}"`],
      [`${name}-bold`, `stroke="${value}" stroke-width="14"`],
      [`${name}-box`, `fill="${value}"`],
    ]),
  ),
}

/** @param {string} path */
function shapes(path) {
  return path
    .replace(/O\s*([-\d.]+)[ ,]([-\d.]+)[ ,]([\d.]+)/g, (_, x, y, r) => {
      const [left, d] = [short(x - r), short(r * 2)]
      return `M${left} ${y}a${r} ${r} 0 1 0 ${d} 0a${r} ${r} 0 1 0 -${d} 0z`
    })
    .replace(
      /R\s*([-\d.]+)[ ,]([-\d.]+)[ ,]([\d.]+)[ ,]([\d.]+)(?:[ ,]([\d.]+))?/g,
      (_, x, y, w, h, r = 0) => {
        const [dx, dy] = [short(w - 2 * r), short(h - 2 * r)]
        if (!Number(r)) return `M${x} ${y}h${w}v${h}h-${w}z`
        const turn = (/** @type {string} */ to) => `a${r} ${r} 0 0 1 ${to}`
        return (
          `M${short(Number(x) + Number(r))} ${y}h${dx}${turn(`${r} ${r}`)}v${dy}${turn(`-${r} ${r}`)}` +
          `h-${dx}${turn(`-${r} -${r}`)}v-${dy}${turn(`${r} -${r}`)}z`
        )
      },
    )
}

/** Markup of a drawing; what is markup already passes through. @param {...string} parts */
export function draw(...parts) {
  return parts
    .flatMap((part) => part.split('\n'))
    .map((part) => part.trim())
    .filter(Boolean)
    .map((part) => {
      if (part.startsWith('<')) return part
      const blank = part.indexOf(' ')
      const paint = paints[part.slice(0, blank)]
      if (blank < 0 || paint === undefined) throw new Error(`No such paint: ${part}`)
      return `<path ${paint}${paint && ' '}d="${shapes(part.slice(blank + 1).trim())}"/>`
    })
    .join('')
}

/** @param {string} drawing */
export const mirror = (drawing) => `<g transform="matrix(-1 0 0 1 144 0)">${draw(drawing)}</g>`

/** @param {string} drawing @param {number} angle */
export const turn = (drawing, angle) => `<g transform="rotate(${angle} 72 72)">${draw(drawing)}</g>`

/** A drawing made smaller around a new centre, its lines kept `weight` wide. */
export const place = (drawing, { x = 72, y = 72, size = 0.5, weight = 7 } = {}) =>
  `<g transform="matrix(${size} 0 0 ${size} ${short(x - 72 * size)} ${short(y - 72 * size)})"` +
  ` stroke-width="${short(weight / size)}">${draw(drawing)}</g>`

/**
 * The whole picture. The bare box comes first: what places a picture by the box around its
 * artwork then sees the full field.
 * @param {string} drawing
 */
export const picture = (drawing) =>
  '<svg xmlns="http://www.w3.org/2000/svg" width="144" height="144" viewBox="0 0 144 144">' +
  '<rect width="144" height="144" fill="none" stroke-width="0"/>' +
  `<g fill="none" stroke="#000" stroke-width="8" stroke-linecap="round" stroke-linejoin="round">${draw(drawing)}</g></svg>\n`
