/** Work of ours, timed against the bare work on the same data: the ratio holds on any machine. */
export interface RatioFigure {
  name: string
  /** At most so many times the bare work. */
  limit: number
  prepare(): { bare(): unknown; ours(): unknown } | Promise<{ bare(): unknown; ours(): unknown }>
}

/** What a user waits for, in milliseconds. `run` may answer a time it has taken itself. */
export interface TimeFigure {
  name: string
  limitMs: number
  prepare(): { run(): unknown; end?(): unknown } | Promise<{ run(): unknown; end?(): unknown }>
}
