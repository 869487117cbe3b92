/*
 * Checks which place countdownPlace and checkpointY settle on when roads or icons lie in the one
 * they try first. Each waypoint has a single track whose way out ends at a given point, plus
 * further elements.
 */
import { expect, test } from 'vitest'
import type { LayeredElement, Point } from '@/model/elements'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { checkpointY, countdownPlace } from './tulipFigures'

const HEAD = 14
/**
 * The places at head and foot both end at x 280, so y tells which was taken.
 */
const FOOT = 130.5

const tulip = (out: Point, ...others: LayeredElement[]) => ({
  ...getEmptyWaypoint(),
  tulip: {
    elements: [{ type: 'Track' as const, eId: 'track', roadIn: {}, roadOut: { end: out } }, ...others],
  },
})
const road = (end: Point): LayeredElement => ({ type: 'Road', eId: 'road', end })
const AHEAD = { x: 0, y: -60 }

test.each([
  ['at the foot', tulip(AHEAD), FOOT],
  ['above a track that leads there', tulip({ x: 50, y: 35 }), HEAD],
  ['above a side road that leads there', tulip(AHEAD, road({ x: 70, y: 45 })), HEAD],
  ['above an icon there', tulip(AHEAD, { type: 'Icon', eId: 'tree', x: 170, y: 115 }), HEAD],
])('the countdown of a stage stands %s', (_, waypoint, y) => {
  expect(countdownPlace(waypoint, '24,149')).toEqual({ x: 280, y })
})

test('with roads in both corners the countdown goes to the other side, and a checkpoint to the head', () => {
  const crowded = tulip({ x: 50, y: 35 }, road({ x: 70, y: -75 }))
  // The third place starts at 88 and ends at 88 plus the text's width.
  expect(countdownPlace(crowded, '24,149').x).toBeLessThan(150)
  expect(checkpointY(tulip({ x: -60, y: 30 }), 'cross_country')).toBeLessThan(
    checkpointY(tulip(AHEAD), 'cross_country'),
  )
})
