import type { Pass } from './passes'

/** Kilometres by which a waypoint may lie behind the next one: such neighbours are noted in any order. */
export const SIDE_BY_SIDE = 0.02

/** A waypoint, and where it may stand on its track: the first of several alike is preferred. */
export interface Candidate {
  key: string
  /** There is an order within one folder only. */
  folder?: number
  passes: readonly Pass[]
}

interface Step {
  pass: Pass
  place: number
  /** What speaks against it and all before it. */
  doubt: number
  before?: Step
}

/**
 * One pass for each waypoint, so that as few as possible lead the track back to where it was before the waypoint in
 * front: whoever writes them down does so as they are driven.
 */
export function choosePasses(candidates: readonly Candidate[], places: ArrayLike<number>): Pass[] {
  let steps: Step[] = []
  candidates.forEach(({ key, folder, passes }, index) => {
    const isAgain = key === candidates[index - 1]?.key
    const cost = folder === candidates[index - 1]?.folder ? 1 : 0
    const least = leastOf(steps)
    const inOrder = steps.toSorted(asDriven)
    let next = 0
    let onTheWay: Step | undefined
    const here = passes.map((pass) => ({ pass, place: placeOf(pass, places), doubt: pass.doubt }))
    for (const step of here.toSorted(asDriven) as Step[]) {
      const isBefore = ({ place, pass }: Step) =>
        isAgain ? pass.index < step.pass.index : place <= step.place + SIDE_BY_SIDE
      for (; next < inOrder.length && isBefore(inOrder[next]!); next++)
        if (!onTheWay || inOrder[next]!.doubt < onTheWay.doubt) onTheWay = inOrder[next]
      step.before = onTheWay && least && onTheWay.doubt <= least.doubt + cost ? onTheWay : least
      step.doubt += (step.before?.doubt ?? 0) + (step.before === onTheWay ? 0 : cost)
    }
    steps = here
  })
  const chosen: Pass[] = []
  for (let step = leastOf(steps); step; step = step.before) chosen.push(step.pass)
  return chosen.reverse()
}

/** Two track points may lie at one place. */
const asDriven = (a: Step, b: Step): number => a.place - b.place || a.pass.index - b.pass.index

const leastOf = (steps: readonly Step[]): Step | undefined =>
  steps.reduce<Step | undefined>(
    (least, step) => (least && least.doubt <= step.doubt ? least : step),
    undefined,
  )

/** How many kilometres along the track a pass lies. */
export function placeOf({ index, share = 0 }: Pass, places: ArrayLike<number>): number {
  const place = places[index] ?? 0
  return place + share * ((places[index + 1] ?? place) - place)
}
