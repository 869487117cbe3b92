import type { LayeredElement, NotesDrawing, TulipDrawing } from '@/model/elements'
import type { Route } from '@/model/types'
import type { OldNotes, Route3, Tulip3 } from './older'

type Kind = LayeredElement['type']

function elementsOf(type: Kind, records: object[] | undefined, fields = {}): LayeredElement[] {
  return (records ?? []).map(
    (record) => ({ ...record, ...fields, type, eId: crypto.randomUUID() }) as LayeredElement,
  )
}

/** One that was never given a layer was drawn last; the track lies under what was put on it. */
const layerOf = ({ z, type }: LayeredElement) => z ?? (type === 'Track' ? 0 : Infinity)

function stack(...kinds: LayeredElement[][]): LayeredElement[] {
  return kinds.flat().sort((a, b) => (layerOf(a) === layerOf(b) ? 0 : layerOf(a) - layerOf(b)))
}

const NO_FILL = { fill: 'transparent' }

function upconvertTulip({ track, roads, icons, lines, texts }: Tulip3): TulipDrawing {
  return {
    elements: stack(
      elementsOf('Track', [track ?? {}]),
      elementsOf('Icon', icons),
      elementsOf('Line', lines, NO_FILL),
      elementsOf('Text', texts),
      elementsOf('Road', roads),
    ),
  }
}

function upconvertNotes({ icons, lines, texts, sign, backgroundImageUrl }: OldNotes): NotesDrawing {
  return {
    elements: stack(elementsOf('Icon', icons), elementsOf('Line', lines, NO_FILL), elementsOf('Text', texts)),
    sign: sign && { ...sign, rerender: true },
    backgroundImageUrl,
  }
}

/** Puts the elements of a drawing into one list, which is the order in which they lie. */
export function toVersion4(route: Route3): Route {
  const waypoints = route.waypoints.map(({ tulip, notes, waypointIcon, ...waypoint }) => ({
    ...waypoint,
    ...(waypointIcon && { waypointIcon: { ...waypointIcon, eId: crypto.randomUUID() } }),
    ...(tulip && { tulip: upconvertTulip(tulip) }),
    ...(notes && { notes: upconvertNotes(notes) }),
  }))
  return Object.assign(route, { version: 4 as const, waypoints }) as Route
}
