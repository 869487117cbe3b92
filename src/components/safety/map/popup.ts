import type { LatLng } from '@/model/types'

/** What the one popup of the planner shows. */
export type PlannerPopup =
  /** How far along the route a place is. */
  | { kind: 'distances'; at: LatLng }
  /** The text of a new label. Its owner was selected when it was begun: a `t_uuid`, empty for the stage. */
  | { kind: 'label'; at: LatLng; owner: string }
  /** An item, with what can be changed of it. */
  | { kind: 'item'; eId: string }
