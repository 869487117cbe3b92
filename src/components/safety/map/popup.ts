import type { LatLng } from '@/model/types'

/** What the one popup of the planner shows. */
export type PlannerPopup =
  /** How far along the route a place is. */
  | { kind: 'distances'; at: LatLng }
  /** The text of a new label. */
  | { kind: 'label'; at: LatLng }
  /** An item, with what can be changed of it. */
  | { kind: 'item'; eId: string }
