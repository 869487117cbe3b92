import type { IconRecord } from '@/model/icons/iconRecord'
import type { WaypointIcon } from '@/model/types'

/** A control marker made of this record, which may come from the palette. */
export function newWaypointIcon({ system: _, ...icon }: IconRecord): WaypointIcon {
  return { ...icon, eId: crypto.randomUUID(), options: { ...icon.options } }
}
