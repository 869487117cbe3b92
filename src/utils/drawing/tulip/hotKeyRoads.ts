import type { Point } from '@/model/elements'

const LENGTH = 50

function towards(degrees: number): Point {
  const angle = (degrees * Math.PI) / 180
  return { x: LENGTH * Math.sin(angle), y: -LENGTH * Math.cos(angle) }
}

/** The number pad as a compass rose around the junction; below it lies the road-in. */
const COMPASS: Partial<Record<string, Point>> = {
  Numpad8: { x: 0, y: -40 },
  Numpad9: { x: 40, y: -40 },
  Numpad6: { x: 50, y: 0 },
  Numpad3: { x: 35, y: 35 },
  Numpad1: { x: -35, y: 35 },
  Numpad4: { x: -50, y: 0 },
  Numpad7: { x: -40, y: -40 },
}

const LEFT = { x: -50, y: 0 }
const RIGHT = { x: 50, y: 0 }
const AHEAD = { x: 0, y: -50 }

/** Keys that add the roads of a junction; undefined for any other key. */
export function hotKeyRoads(code: string, headingChange: number): Point[] | undefined {
  const turn = Math.abs(headingChange)
  const opposite = towards(headingChange - 180)
  switch (code) {
    // A crossroads.
    case 'Numpad5':
    case 'Digit4':
      return turn < 45 ? [LEFT, RIGHT] : [AHEAD, opposite]
    // A T-junction.
    case 'KeyT':
      if (turn === 0) return []
      return turn > 135 ? [LEFT, RIGHT] : [opposite]
    // A fork.
    case 'KeyY':
    case 'NumpadAdd':
      return turn > 0 && turn < 90 ? [towards(-headingChange)] : []
    case 'Numpad2':
      return []
    default: {
      const end = COMPASS[code]
      return end && [end]
    }
  }
}
