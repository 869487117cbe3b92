import type { Waypoint } from '@/model/types'
import type { WaypointReference } from '@/stores/roadbook/changeWaypoint'

/**
 * What travels on a page's event bus: each event with its payload. A feature adds its events here,
 * or beside its code with `declare module '@/emitter' { interface PageEvents { … } }`.
 */
export interface PageEvents {
  /** The map builds its waypoint markers and their numbers anew. */
  'update-wpm-layer': []
  'await-map-idle': []
  'map-idle': []
  'toggle-bbox-mode': []

  // The program's warnings, for whoever needs an answer and has no part in the store's actions.
  'show-et-marker-warning': [{ mode: 'delete' | 'demote' }]
  'et-marker-warning-result': [confirmed: boolean]
  'show-reverse-track-warning': []
  'reverse-track-warning-result': [confirmed: boolean]
  'show-remove-track-points-warning': [trackPoints?: { before: number; after: number }]
  'remove-track-points-warning-result': [confirmed: boolean]
  /** The count alone, or with what a thinning would leave. */
  'show-high-track-point-count': [trackPoints: number | { count: number; after?: number }]
  'high-track-point-count-result': [{ confirmed: boolean; dontAskAgain: boolean }]

  'zoom-to-overlay-bounds': [
    {
      bounds: [[west: number, south: number], [east: number, north: number]]
      padding?: number
      animate?: boolean
    },
  ]

  /** The map moves there, unless the place is in view, or that of a point which is gone. */
  'show-place': [place: Pick<Waypoint, 'lat' | 'lon'>, gone?: Pick<Waypoint, 'lat' | 'lon'>]

  'elevation:data-updated': []
  'elevation:ensure-data': [done: (ready: boolean) => void]
  /** The answer comes when the elevation has been looked up; the waypoint may be elsewhere by then. */
  fetchElevationForDrop: [{ t_uuid?: string; wpId?: number; resolve: (elevation?: number) => void }]
  updateElevation: [waypoint: string | number]

  /**
   * The text that is being typed, in a drawing or a field, enters the roadbook; typing goes on. Where only the window
   * was left, nothing is done with the roadbook before that: what can't be stored halfway may wait.
   */
  'store-typing': [isWindowLeft?: boolean]
  /** Into the waypoint's notes. */
  'add-position-code': [t_uuid: string]
  /** Opens the properties of the code of an address, which is added where there is none. */
  'enter-code-address': [t_uuid: string]
  /** Every drawing cell drops its selection. */
  'deselect-all': []
  /** While a track point that an ET marker measures to is dragged. */
  'live-et-rerender': [WaypointReference & { etIndex: number; labelText: string; capText?: string }]

  /** A waypoint lies elsewhere now: its drafted tulip has to follow. */
  'waypoint-moved': [t_uuid: string]
  /** Points have become entries of the roadbook, which may be drafted. */
  'waypoints-shown': [t_uuids: string[]]
  'atr-navigate': [waypoint: Waypoint]
  'atr-edit': [t_uuid: string]
  'atr-close': []

  'safety-plan-export': [{ filePath: string; pageSize: 'A4' | 'Letter' }]
  'safety-plan-publish': [
    { pageSize: 'A4' | 'Letter'; password: string; includeTrack: boolean } & (
      { filePath: string } | { upload: { eventCode: string } }
    ),
  ]
  /** Whether it could be written or not. */
  'safety-plan-exported': [filePath: string]
  'safety-set-frame': []
  'safety-preview-frame': []
  'safety-print': []
  'safety-show-post': [postIndex: number]
  'safety-show-item': [eId: string]
  'safety-step-post': [step: -1 | 1]
  'safety-complete-drawing': []
  'safety-cancel-drawing': []
  'safety-deselect': []
  'safety-view-frame': [post: { index: number }]
}

type Handler<K extends keyof PageEvents> = (...payload: PageEvents[K]) => void

const handlers: { [K in keyof PageEvents]?: Handler<K>[] } = {}

/** Notices between parts of a page that share no parent. Delivery is synchronous and in order. */
export const emitter = {
  emit<K extends keyof PageEvents>(name: K, ...payload: PageEvents[K]): void {
    // `on` and `off` replace the list, so this delivery keeps its own.
    for (const handler of handlers[name] ?? []) handler(...payload)
  },
  /** The result ends it, as `off` does. */
  on<K extends keyof PageEvents>(name: K, handler: Handler<K>): () => void {
    handlers[name] = [...(handlers[name] ?? []), handler] as (typeof handlers)[K]
    return () => emitter.off(name, handler)
  },
  isHeard(name: keyof PageEvents): boolean {
    return Boolean(handlers[name]?.length)
  },
  /** Without a handler, removes every handler of the name. */
  off<K extends keyof PageEvents>(name: K, handler?: Handler<K>): void {
    const rest: Handler<K>[] = handler ? [...(handlers[name] ?? [])] : []
    const index = handler ? rest.indexOf(handler) : -1
    if (index >= 0) rest.splice(index, 1)
    handlers[name] = rest as (typeof handlers)[K]
  },
}
