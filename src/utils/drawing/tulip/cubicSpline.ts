/** One piece of the curve: a + b·δ + c·δ² + d·δ³, δ counted from its knot. */
interface Piece {
  x: number
  a: number
  b: number
  c: number
  d: number
}

/**
 * The smooth curve through the values `a` at the rising knots `x`. Its ends are free (natural), or
 * have the given slopes. It is defined from the first knot up to, not including, the last.
 */
export class CubicSpline {
  private readonly pieces: Piece[] = []

  constructor(x: readonly number[] = [], a: readonly number[] = [], startSlope?: number, endSlope?: number) {
    const n = x.length - 1
    if (n < 1 || a.length !== x.length) return
    const clamped = startSlope !== undefined && endSlope !== undefined
    const at = (list: readonly number[], i: number) => list[i]!
    const h = Array.from({ length: n }, (_, i) => at(x, i + 1) - at(x, i))
    const slope = (i: number) => (at(a, i + 1) - at(a, i)) / at(h, i)

    // Tridiagonal system for the curvature at the knots, solved by one sweep up and one down.
    const mu: number[] = [clamped ? 0.5 : 0]
    const z: number[] = [clamped ? (3 * (slope(0) - startSlope)) / (2 * at(h, 0)) : 0]
    for (let i = 1; i < n; i++) {
      const l = 2 * (at(x, i + 1) - at(x, i - 1)) - at(h, i - 1) * at(mu, i - 1)
      mu.push(at(h, i) / l)
      z.push((3 * (slope(i) - slope(i - 1)) - at(h, i - 1) * at(z, i - 1)) / l)
    }
    let next = 0
    if (clamped) {
      const last = at(h, n - 1)
      next = (3 * (endSlope - slope(n - 1)) - last * at(z, n - 1)) / (last * (2 - at(mu, n - 1)))
    }
    for (let i = n - 1; i >= 0; i--) {
      const c = at(z, i) - at(mu, i) * next
      this.pieces.unshift({
        x: at(x, i),
        a: at(a, i),
        b: slope(i) - (at(h, i) * (next + 2 * c)) / 3,
        c,
        d: (next - c) / (3 * at(h, i)),
      })
      next = c
    }
  }

  interpolate(value: number): number {
    const piece = this.pieces.findLast(({ x }) => x <= value)
    if (!piece) return NaN
    const delta = value - piece.x
    return piece.a + delta * (piece.b + delta * (piece.c + delta * piece.d))
  }
}
