import { validate } from 'uuid'
import { nameBasedIds } from '@/utils/data/nameBasedId'
import type { Actor, AuditFields, FiaPoint } from './document'

const VL_UUID_NAMESPACE = '2d4d6ab6-1474-42a0-9480-ae24bcf95e34'
const idOfName = nameBasedIds(VL_UUID_NAMESPACE)

export const VL_ACTOR: Actor = { systemId: 'com.velmora.desktop', displayName: 'Velmora' }

/** The same key always gives the same id, so that an event exports with the same ids every time. */
export const fiaId = (key: string): string => (validate(key) ? key : idOfName(key))

export const fiaRevision = (id: string, modifiedAt: string): string => idOfName(`${id}@${modifiedAt}`)

/** What all entities of one export have in common. */
export interface ExportContext {
  now: string
  actor: Actor
}

export function audit(key: string, { now, actor }: ExportContext): AuditFields {
  const id = fiaId(key)
  return {
    id,
    createdAt: now,
    createdBy: actor,
    modifiedAt: now,
    modifiedBy: actor,
    revision: fiaRevision(id, now),
  }
}

export const pointAt = (key: string, lat: number, lon: number, context: ExportContext): FiaPoint => ({
  ...audit(key, context),
  type: 'Point',
  lat,
  lon,
})

/** What names a waypoint in the keys of everything that belongs to it. */
export const waypointKey = ({ t_uuid, waypointid }: { t_uuid?: string; waypointid: number }): string =>
  t_uuid || `wpt-${waypointid}`
