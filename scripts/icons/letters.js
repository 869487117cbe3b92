/**
 * Letters and figures as single strokes, like those of a road sign: every program draws them
 * alike, whatever fonts it has. Each stands on a grid 20 high: [width, path].
 * @type {Record<string, [number, string]>}
 */
const letters = {
  0: [12, 'M0 6A6 6 0 0 1 12 6V14A6 6 0 0 1 0 14Z'],
  1: [6, 'M0 5L6 0V20'],
  2: [12, 'M0 5.8A6 5.8 0 0 1 12 5.8C12 10.5 0 14 0 20H12'],
  3: [12, 'M0 0H11.5L5.5 8A6 6 0 1 1 0 15.5'],
  4: [12, 'M8.8 20V0L0 14.5H12'],
  5: [12, 'M11 0H1.5V8.8C3 7.8 4.5 7.5 6 7.5A6 6.25 0 1 1 0 16'],
  6: [12, 'M9 0L1 10.8M0 14A6 6 0 1 1 12 14A6 6 0 1 1 0 14Z'],
  7: [12, 'M0 0H12L4.5 20'],
  8: [12, 'M1 4.7A5 4.7 0 1 1 11 4.7A5 4.7 0 1 1 1 4.7ZM0 14.7A6 5.3 0 1 1 12 14.7A6 5.3 0 1 1 0 14.7Z'],
  9: [12, 'M3 20L11 9.2M12 6A6 6 0 1 1 0 6A6 6 0 1 1 12 6Z'],
  A: [13, 'M0 20L6.5 0L13 20M2.3 13.5H10.7'],
  B: [12, 'M0 9.4H6.5A5.4 5.3 0 0 1 6.5 20H0V0H5.8A4.9 4.7 0 0 1 5.8 9.4'],
  C: [12, 'M12 5.5A6 6 0 0 0 0 6V14A6 6 0 0 0 12 14.5'],
  D: [12, 'M0 0V20H5A7 7 0 0 0 12 13V7A7 7 0 0 0 5 0Z'],
  E: [10, 'M10 0H0V20H10M0 9.7H8.5'],
  F: [10, 'M10 0H0V20M0 9.7H8.5'],
  G: [12, 'M12 5.5A6 6 0 0 0 0 6V14A6 6 0 0 0 12 14V11H7'],
  H: [12, 'M0 0V20M12 0V20M0 9.7H12'],
  I: [0, 'M0 0V20'],
  J: [9, 'M9 0V14.8A4.5 5.2 0 0 1 0 15'],
  K: [12, 'M0 0V20M11.5 0L0 12M4.5 7.5L12 20'],
  L: [10, 'M0 0V20H10'],
  M: [14, 'M0 20V0L7 12L14 0V20'],
  N: [12, 'M0 20V0L12 20V0'],
  O: [12, 'M0 6A6 6 0 0 1 12 6V14A6 6 0 0 1 0 14Z'],
  P: [12, 'M0 20V0H6A5.5 5.5 0 0 1 6 11H0'],
  Q: [12, 'M0 6A6 6 0 0 1 12 6V14A6 6 0 0 1 0 14ZM7 14L12.5 20.5'],
  R: [12, 'M0 20V0H6A5.5 5.5 0 0 1 6 11H0M6.5 11L12 20'],
  S: [
    12,
    'M11.7 4.5C11.2 1.6 9 0 6 0C2.6 0 .4 1.9 .4 4.8C.4 11 12 8.5 12 15C12 18.2 9.6 20 6 20C2.6 20 .3 18.2 0 15.2',
  ],
  T: [12, 'M0 0H12M6 0V20'],
  U: [12, 'M0 0V14A6 6 0 0 0 12 14V0'],
  V: [12, 'M0 0L6 20L12 0'],
  W: [19, 'M0 0L4.500 20L9.500 3L14.500 20L19 0'],
  X: [12, 'M0 0L12 20M12 0L0 20'],
  Y: [12, 'M0 0L6 10.5L12 0M6 10.5V20'],
  Z: [12, 'M0 0H12L0 20H12'],
  k: [9.5, 'M0 0V20M9 8L0 15.5M3.5 12.6L9.5 20'],
  m: [15, 'M0 8V20M0 12.5A3.75 4.5 0 0 1 7.5 12.5V20M7.5 12.5A3.75 4.5 0 0 1 15 12.5V20'],
  n: [9, 'M0 8V20M0 13A4.5 5 0 0 1 9 13V20'],
  o: [10, 'M0 14A5 6 0 1 1 10 14A5 6 0 1 1 0 14Z'],
  p: [10, 'M0 8V26M0 14A5 6 0 1 1 10 14A5 6 0 1 1 0 14Z'],
  t: [8, 'M3 2V16A3.5 4 0 0 0 8 19.5M0 8H8'],
  ' ': [5, ''],
  '!': [0, 'M0 0V12.5M0 19.5V20'],
  '?': [11, 'M0 5.5A5.5 5.5 0 1 1 5.5 11V13.5M5.5 19.5V20'],
  '/': [8, 'M8 0L0 20'],
  '-': [7, 'M0 11H7'],
  '+': [12, 'M0 11H12M6 5V17'],
  '.': [0, 'M0 19.5V20'],
  '%': [14, 'M12 0L2 20M0 4A3 3.5 0 1 1 6 4A3 3.5 0 1 1 0 4ZM8 16A3 3.5 0 1 1 14 16A3 3.5 0 1 1 8 16Z'],
}

/** @param {number} n */
export const short = (n) => String(Math.round(n * 10) / 10).replace(/^(-?)0\./, '$1.')

/** Scales and moves a path of the commands M, L, H, V, C, A and Z. @param {string} path */
function fit(path, sx, sy, dx, dy) {
  return path.replace(/([MLHVCA])([^A-Za-z]*)/g, (_, command, text) => {
    const numbers = (text.match(/-?\d*\.?\d+/g) ?? []).map(Number)
    const moved = numbers.map((n, i) => {
      if (command === 'A') return [n * sx, n * sy, n, n, n, n * sx + dx, n * sy + dy][i % 7]
      return command === 'V' || (command !== 'H' && i % 2) ? n * sy + dy : n * sx + dx
    })
    return command + moved.map(short).join(' ')
  })
}

/**
 * Lettering centred on (x, y), `h` high and at most `w` wide, outer edges included.
 * @param {string} text
 * @param {{ x?: number, y?: number, w?: number, h?: number, weight?: number, color?: string }} [place]
 */
export function letter(text, { x = 72, y = 72, w = 120, h = 60, weight = h * 0.19, color = '#000' } = {}) {
  const glyphs = [...text].map((c) => {
    const glyph = letters[c]
    if (!glyph) throw new Error(`No letter "${c}"`)
    return glyph
  })
  const gap = weight * 1.6
  const natural = glyphs.reduce((sum, [width]) => sum + width, 0)
  const sy = (h - weight) / 20
  const room = w - weight - gap * (glyphs.length - 1)
  const sx = Math.min(sy * 1.05, room / Math.max(natural, 1))
  let left = x - (natural * sx + gap * (glyphs.length - 1)) / 2
  const path = glyphs.map(([width, shape]) => {
    const placed = fit(shape, sx, sy, left, y - (h - weight) / 2)
    left += width * sx + gap
    return placed
  })
  return `<path stroke="${color}" stroke-width="${short(weight)}" d="${path.join('')}"/>`
}
